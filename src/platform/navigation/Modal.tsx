import { useEffect, useEffectEvent } from 'react';
import { type ModalProps, Modal as ToolkitModal } from 'react-native';
import { deviceOS } from '../device';
import { isMotionReduced } from '../motion';
import { TapGuard } from './TapGuard';
import { useBackKey } from './useBackKey';
import { useIsPinAsked } from './useIsSeen';
import { useTurn } from './windows';

interface Props extends Omit<ModalProps, 'onRequestClose'> {
  /** The window's name for screen readers. */
  'aria-label': string | undefined;
  /** Called on Escape, the phone's back key or the browser's back button. Without it, they do nothing. */
  onRequestClose?: () => void;
}

const doNothing = () => {};

/**
 * A window above the screens. While the wallet asks for the PIN, the window is closed, because it would cover the PIN
 * pad.
 */
export function Modal({ visible = true, onRequestClose = doNothing, onShow, onDismiss, children, ...props }: Props) {
  const isInTheWay = useIsPinAsked();
  const { isShown, ...turn } = useTurn(visible && !isInTheWay);
  // In a browser, a window that fades out takes the focus back from whatever is pressed or opened below. So the window
  // is removed at once.
  const isRemoved = deviceOS === 'web' && !isShown;
  const reportDismissal = useEffectEvent(() => onDismiss?.());
  useEffect(() => {
    if (isRemoved) reportDismissal();
  }, [isRemoved]);
  if (isRemoved) return null;
  return (
    <ToolkitModal
      {...props}
      {...(isMotionReduced() && { animationType: 'none' })}
      visible={isShown}
      onRequestClose={onRequestClose}
      onShow={(event) => {
        turn.onShow();
        onShow?.(event);
      }}
      onDismiss={() => {
        turn.onDismiss();
        onDismiss?.();
      }}
    >
      {/* The back key is no longer handled while the window closes. */}
      {isShown && <BackKey press={onRequestClose} />}
      <TapGuard>{children}</TapGuard>
    </ToolkitModal>
  );
}

/** Handles the back key in place of the screens below, for as long as this component is mounted inside the window. */
function BackKey({ press }: { press: () => void }) {
  useBackKey(press);
  return null;
}
