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
  /**
   * Called when the user presses Escape, the phone's back key or the browser's back button. If missing, these keys do
   * nothing.
   */
  onRequestClose?: () => void;
}

const doNothing = () => {};

/**
 * A window above the wallet's screens. While the wallet asks for the PIN, the window is closed, because it would cover
 * the PIN pad.
 */
export function Modal({
  visible = true,
  animationType,
  onRequestClose = doNothing,
  onShow,
  onDismiss,
  children,
  ...props
}: Props) {
  const isInTheWay = useIsPinAsked();
  const { isShown, ...turn } = useTurn(visible && !isInTheWay);
  // In a browser, React Native's modal keeps the keyboard focus until it has faded out. An input that the user taps in
  // the meantime would lose the focus again. So in a browser, the window is removed immediately.
  const isRemoved = deviceOS === 'web' && !isShown;
  const reportDismissal = useEffectEvent(() => onDismiss?.());
  useEffect(() => {
    if (isRemoved) reportDismissal();
  }, [isRemoved]);
  if (isRemoved) return null;
  return (
    <ToolkitModal
      {...props}
      animationType={isMotionReduced() ? 'none' : animationType}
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
      {/* Handles the back key only until the window begins to close. Then the key applies to the screens below again. */}
      {isShown && <BackKey press={onRequestClose} />}
      <TapGuard>{children}</TapGuard>
    </ToolkitModal>
  );
}

/**
 * Handles the phone's back key and the browser's back button while the window is open. Otherwise they would close the
 * screen below the window.
 */
function BackKey({ press }: { press: () => void }) {
  useBackKey(press);
  return null;
}
