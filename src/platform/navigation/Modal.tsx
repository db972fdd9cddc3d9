import { useEffect, useEffectEvent } from 'react';
import { type ModalProps, Modal as ToolkitModal } from 'react-native';
import { deviceOS } from '../device';
import { isMotionReduced } from '../motion';
import { TapGuard } from './TapGuard';
import { useBackKey } from './useBackKey';
import { useIsPinAsked } from './useIsSeen';
import { useTurn } from './windows';

interface Props extends Omit<ModalProps, 'onRequestClose'> {
  /** What a screen reader calls the window. */
  'aria-label': string | undefined;
  /** Escape, the phone's back key or the browser's back button. Without it they do nothing. */
  onRequestClose?: () => void;
}

const doNothing = () => {};

/** A window over the screens. It makes way for the PIN, which it would cover. */
export function Modal({ visible = true, onRequestClose = doNothing, onShow, onDismiss, children, ...props }: Props) {
  const isInTheWay = useIsPinAsked();
  const { isShown, ...turn } = useTurn(visible && !isInTheWay);
  // In a browser, a window that is on its way out takes the focus back from whatever is pressed or opened below.
  const isTakenOut = deviceOS === 'web' && !isShown;
  const tellDismissal = useEffectEvent(() => onDismiss?.());
  useEffect(() => {
    if (isTakenOut) tellDismissal();
  }, [isTakenOut]);
  if (isTakenOut) return null;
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
      {/* Not any more while it goes. */}
      {isShown && <BackKey press={onRequestClose} />}
      <TapGuard>{children}</TapGuard>
    </ToolkitModal>
  );
}

/** Within the window, so that it is taken from the screens below while the window is there. */
function BackKey({ press }: { press: () => void }) {
  useBackKey(press);
  return null;
}
