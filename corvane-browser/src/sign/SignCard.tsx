/** The card that slides up over the whole browser when a page asks the wallet to sign something. */
import { useTheme } from '@ui/theme';
import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef, useSyncExternalStore } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { Announcement } from '@/platform/announce';
import { deviceOS } from '@/platform/device';
import { showAlert } from '@/platform/dialogs';
import { motionTime } from '@/platform/motion';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { useScreenSize } from '@/platform/screen';
import { onTypedKey } from '@/platform/typedKeys';
import { useConstant } from '@/platform/useConstant';
import { useTerms } from '../base/contexts';
import type { SignCardHandle, SignCardProps } from '../types';
import { autoSignList } from './autoSignList';
import { FlipCard } from './FlipCard';
import { AutoSignOptions } from './faces/AutoSignOptions';
import { SignDetails } from './faces/SignDetails';
import { SignPinEntry } from './faces/SignPinEntry';
import { createSignFlow } from './signFlow';

const SLIDE_TIME = 300;

export function SignCard({ ref, ...props }: SignCardProps & { ref?: Ref<SignCardHandle> }) {
  const { address, isPortrait, hasRisk, useBiometrics, requestBiometrics } = props;
  const { get } = useTerms();
  const { card: cardColors, background } = useTheme().browser.sign;
  const { width, height } = useScreenSize();
  const slide = useConstant(() => new Animated.Value(0));
  const failure = useRef({ title: '', message: '' });
  const flow = useConstant(() =>
    createSignFlow({
      slide: (isIn) =>
        new Promise((resolve) => {
          const move = { toValue: isIn ? 1 : 0, duration: motionTime(SLIDE_TIME), easing: Easing.linear };
          Animated.timing(slide, { ...move, useNativeDriver: deviceOS !== 'web' }).start(() => resolve());
        }),
      alert: () => showAlert({ ...failure.current, buttons: [{ text: 'OK' }] }),
    }),
  );
  const { signer, face, back, isAutoSign, isCovering } = useSyncExternalStore(flow.subscribe, flow.get);

  useEffect(() => void autoSignList.load(), []);
  useEffect(() => flow.cancel, []);
  useEffect(() => flow.accountChanged(address), [address]);
  useEffect(() => {
    failure.current = { title: get('sign.error.title'), message: get('sign.error.message') };
  });
  useImperativeHandle(
    ref,
    () => ({ trySign: (request, reply) => flow.trySign(request, address, reply), cancel: flow.cancel }),
    [address],
  );

  if (!signer && !isCovering) return null;
  const size = isPortrait
    ? { width: width * 0.9, maxHeight: Math.min(560, height - MARGIN) }
    : { width: width * (deviceOS === 'ios' ? 0.9 : 0.95), maxHeight: Math.min(320, height - MARGIN) };
  const colors = { backgroundColor: cardColors.background, borderColor: cardColors.borderColor };
  const lay = (content: ReactNode) => <View style={[styles.card, size, colors]}>{content}</View>;
  const fromBelow = slide.interpolate({ inputRange: [0, 1], outputRange: [height, 0] });
  return (
    <CardLayer onLeave={flow.back} onCover={props.onCover} name={get('sign.title')}>
      <Animated.View
        onStartShouldSetResponder={take}
        onResponderRelease={flow.back}
        testID="sign-backdrop"
        style={[StyleSheet.absoluteFill, { opacity: slide, backgroundColor: background }]}
      />
      {signer && (
        <Animated.View style={[styles.place, { transform: [{ translateY: fromBelow }] }]}>
          <FlipCard
            isTurned={face !== 'details'}
            front={lay(
              <SignDetails
                isPortrait={isPortrait}
                hasRisk={hasRisk}
                contract={signer}
                isAutoSign={isAutoSign}
                onToggle={flow.toggle}
                onSubmit={(isConfirmed) => (isConfirmed ? flow.confirm() : flow.reject())}
              />,
            )}
            back={lay(
              back === 'pin' ? (
                <SignPinEntry
                  isPortrait={isPortrait}
                  isInFront={face === 'pin'}
                  onComplete={flow.takePin}
                  requestBiometrics={useBiometrics ? requestBiometrics : undefined}
                />
              ) : (
                <AutoSignOptions onSelect={flow.allow} />
              ),
            )}
          />
        </Animated.View>
      )}
    </CardLayer>
  );
}

const take = () => true;
const MARGIN = 24;

interface WindowProps {
  name: string;
  onLeave: () => void;
  onCover: (isCovering: boolean) => void;
  children: ReactNode;
}

/**
 * The layer that holds the card. While it is mounted, the back key, the browser's back button and Escape act on the
 * card: they go back to the details or refuse the request.
 */
function CardLayer({ name, onLeave, onCover, children }: WindowProps) {
  const view = useRef<View>(null);
  useBackKey(onLeave);
  useEffect(() => {
    onCover(true);
    return () => onCover(false);
  }, [onCover]);
  useEffect(() => {
    if (!view.current) return;
    view.current.focus();
    return onTypedKey(view.current, (key) => key === 'Escape' && onLeave());
  }, [onLeave]);
  return (
    <View
      ref={view}
      role="dialog"
      aria-modal
      aria-label={name}
      tabIndex={-1}
      onAccessibilityEscape={onLeave}
      style={styles.window}
    >
      <Announcement>{name}</Announcement>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  window: { ...StyleSheet.absoluteFill, zIndex: 20, outlineWidth: 0 },
  place: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  card: { padding: 16, borderRadius: 10, borderWidth: 1, elevation: 8, boxShadow: '0 4px 24px rgba(0, 0, 0, 0.3)' },
});
