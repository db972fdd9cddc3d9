import { useSyncExternalStore } from 'react';
import { type ModalProps, Modal as ToolkitModal } from 'react-native';
import { currentLayout, subscribeLayout } from './navigation';

const isPinAsked = () => currentLayout().overlays.length > 0;

/** A window over the screens. It makes way for the PIN, which it would cover. */
export function Modal({ visible = true, ...props }: ModalProps) {
  const isInTheWay = useSyncExternalStore(subscribeLayout, isPinAsked);
  return <ToolkitModal {...props} visible={visible && !isInTheWay} />;
}
