export { IconButton } from './IconButton';
export { LegacyNavigationHeader, NavigationHeader } from './NavigationHeader';
export { SearchHeader } from './SearchHeader';
export { SearchInput } from './SearchInput';
export { Badge, ButtonHeader, FloatingIconButton, HEADER_HEIGHT } from './styles';
