export { AlertModal } from './AlertModal';
export { DialogHost } from './DialogHost';
export { FadeIn } from './FadeIn';
export { GradientCard } from './GradientCard';
export { InfoBalloon } from './InfoBalloon';
export { SyncButton } from './SyncButton';
export { ThemedRefreshControl } from './ThemedRefreshControl';
export { ToastHost } from './ToastHost';
