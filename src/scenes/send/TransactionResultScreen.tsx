/** Shows whether the submitted transactions succeeded, and closes automatically after a few seconds. */
import { FadeIn } from '@ui/feedback';
import { Text } from '@ui/kit';
import { LinearGradient } from 'expo-linear-gradient';
import { StatusBar } from 'expo-status-bar';
import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import failedCircle from '@/assets/pictures/result-circle-failed.svg';
import partialCircle from '@/assets/pictures/result-circle-partial.svg';
import successCircle from '@/assets/pictures/result-circle-success.svg';
import failedMark from '@/assets/pictures/result-failed.svg';
import partialMark from '@/assets/pictures/result-partial.svg';
import sparks from '@/assets/pictures/result-sparks.svg';
import successMark from '@/assets/pictures/result-success.svg';
import unconfirmedMark from '@/assets/pictures/result-unconfirmed.svg';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { Announcement } from '@/platform/announce';
import { deviceOS } from '@/platform/device';
import { isMotionReduced } from '@/platform/motion';
import { dismissAllModals } from '@/platform/navigation/navigation';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { useIsSeen } from '@/platform/navigation/useIsSeen';
import { Picture } from '@/platform/Picture';
import { useConstant } from '@/platform/useConstant';
import type { TransactionResult } from '../shared/resultOf';

interface Props extends ScreenProps, TransactionResult {
  /** If true, all modals close together with this screen, whatever the outcome is. */
  forceDismissAll?: boolean;
  /** If true, all modals close together with this screen, unless a transaction has failed. */
  onSuccessDismissAllModals?: boolean;
  /**
   * Called after the screen has closed. `isAllDismissed` is true if all modals were closed because no transaction
   * failed.
   */
  onClose: (isAllDismissed: boolean) => void;
}

const DISPLAY_TIME = 4_000;
/** Display time in milliseconds for results that contain an explanation to read. */
const LONG_DISPLAY_TIME = 10_000;

export default function TransactionResultScreen({
  total,
  totalFailed,
  isUnconfirmed = false,
  reason,
  isUntouched = false,
  forceDismissAll = false,
  onSuccessDismissAllModals = true,
  goBack,
  onClose,
}: Props) {
  const isSuccess = totalFailed === 0;
  const isAllDismissed = isSuccess && onSuccessDismissAllModals;
  const isClosed = useRef(false);

  async function close() {
    if (isClosed.current) return;
    isClosed.current = true;
    if (isAllDismissed || forceDismissAll) await dismissAllModals();
    else await goBack();
    onClose(isAllDismissed);
  }
  const closeAutomatically = useEffectEvent(close);
  const reportClose = useEffectEvent(() => {
    // The screen was closed from outside, for example with all other modals. `onClose` is still called, but the screen
    // must not close any modal that has been opened since.
    if (!isClosed.current) onClose(isAllDismissed);
    isClosed.current = true;
  });
  // The countdown until the screen closes runs only while the user can see the screen, not while the PIN screen covers
  // it. Otherwise, the user could miss a warning not to pay again.
  const isSeen = useIsSeen();
  const displayTime = isUnconfirmed || reason || isUntouched ? LONG_DISPLAY_TIME : DISPLAY_TIME;
  useEffect(() => {
    if (!isSeen) return;
    const timer = setTimeout(() => closeAutomatically(), displayTime);
    return () => clearTimeout(timer);
  }, [isSeen, displayTime]);
  useEffect(() => () => reportClose(), []);
  useBackKey(close);

  if (isUnconfirmed) return <TransactionUnconfirmed reason={reason} />;
  if (isSuccess) return <TransactionsSuccess />;
  return totalFailed < total ? (
    <TransactionsPartiallFailed total={total} totalFailed={totalFailed} />
  ) : (
    <TransactionsFailed reason={reason} isUntouched={isUntouched} />
  );
}

const TransactionsSuccess = () => (
  <Result
    colors={['#3FE77B', '#1A6032', '#252525']}
    circle={successCircle}
    mark={successMark}
    title={t('send.success.title')}
    text={t('send.success.submittedToNetwork')}
  />
);

const TransactionUnconfirmed = ({ reason = t('send.unconfirmed.message') }: { reason?: string }) => (
  <Result
    colors={['#EBDF1F', '#A3840C', '#6B2400']}
    circle={partialCircle}
    mark={unconfirmedMark}
    title={t('send.unconfirmed.title')}
    text={reason}
  />
);

const TransactionsPartiallFailed = ({ total, totalFailed }: { total: number; totalFailed: number }) => (
  <Result
    colors={['#EBDF1F', '#A3840C', '#6B2400']}
    circle={partialCircle}
    mark={partialMark}
    title={t('send.partialSuccess.title')}
    text={`${total} ${t('send.partialSuccess.submittedToNetwork')}`}
    footer={`${totalFailed} ${t('send.partialSuccess.transactionsFailed')}`}
  />
);

const TransactionsFailed = ({
  reason = t('send.failed.error'),
  isUntouched,
}: Pick<Props, 'reason' | 'isUntouched'>) => (
  <Result
    colors={['#FF4465', '#BE294B', '#8C3228']}
    circle={failedCircle}
    mark={failedMark}
    title={t('send.failed.title')}
    text={reason}
    note={isUntouched ? t('send.untouched') : undefined}
  />
);

interface ResultProps {
  /** Colours of the background gradient, from top to bottom. */
  colors: readonly [string, string, string];
  circle: number;
  mark: number;
  title: string;
  text: string;
  note?: string;
  footer?: string;
}

const Result = ({ colors: [top, middle, bottom], circle, mark, title, text, note, footer }: ResultProps) => (
  <View role="alert" style={styles.screen}>
    <Announcement>{[title, text, note, footer].filter(Boolean).join('\n')}</Announcement>
    <StatusBar hidden />
    <LinearGradient colors={[top, `${middle}CC`, bottom]} locations={[0, 0.73, 1]} style={styles.content}>
      {/* The title is dark, because white wouldn't be readable on the bright colours at the top. */}
      <Text role="heading" size="large" align="center" color="#191A2A" style={styles.title}>
        {title}
      </Text>
      <View style={styles.middle}>
        <View style={styles.picture}>
          <Picture source={circle} style={StyleSheet.absoluteFill} />
          <Moving from={1} to={1.08} duration={700} iterations={5}>
            <Picture source={sparks} style={StyleSheet.absoluteFill} />
          </Moving>
          <Moving from={0.3} to={1} duration={450}>
            <Picture source={mark} style={StyleSheet.absoluteFill} />
          </Moving>
        </View>
        <Text align="center" color="white" lineHeight={24}>
          {text}
        </Text>
        {note && (
          <Text size="smaller" align="center" color="white" lineHeight={20}>
            {note}
          </Text>
        )}
      </View>
      <FadeIn style={styles.footer}>
        {footer && (
          <View style={styles.pill}>
            <Text size="smaller" color="#191A2A">
              {footer}
            </Text>
          </View>
        )}
      </FadeIn>
    </LinearGradient>
  </View>
);

interface MovingProps {
  /** Scale at the start of the animation. 1 is full size. */
  from: number;
  to: number;
  duration: number;
  /** How many times the picture grows and shrinks. Without this number, the picture grows once. */
  iterations?: number;
  children: ReactNode;
}

function Moving({ from, to, duration, iterations, children }: MovingProps) {
  const scale = useConstant(() => new Animated.Value(from));
  useEffect(() => {
    if (isMotionReduced()) return scale.setValue(1);
    const resize = (toValue: number, easing: (time: number) => number) =>
      Animated.timing(scale, { toValue, duration, easing, useNativeDriver: deviceOS !== 'web' });
    const ease = Easing.inOut(Easing.ease);
    const movement = iterations
      ? Animated.loop(Animated.sequence([resize(to, ease), resize(from, ease)]), { iterations })
      : resize(to, Easing.out(Easing.back(2)));
    movement.start();
    return () => movement.stop();
  }, [from, to, duration, iterations]);
  return <Animated.View style={[StyleSheet.absoluteFill, { transform: [{ scale }] }]}>{children}</Animated.View>;
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#252525' },
  content: { flex: 1, alignItems: 'center', paddingHorizontal: 32 },
  title: { marginTop: 72 },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 24 },
  picture: { width: 260, height: 260 },
  footer: { height: 96 },
  pill: { backgroundColor: '#EBDF1F', borderRadius: 20, paddingVertical: 10, paddingHorizontal: 20 },
});
