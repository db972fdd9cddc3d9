/** Shows the user's invite code, and how much commission the user has earned from invited friends. */
import { GradientCard, SyncButton } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { ActivityIndicatorStyled, Container, CVIcon, Img, Row, Text, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { FontSize } from '@ui/tokens';
import { useEffect } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import refresh from '@/assets/pictures/refresh.svg';
import { setting } from '@/config/settings';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { writeClipboard } from '@/platform/clipboard';
import { shareText } from '@/platform/share';
import { showToast } from '@/platform/toast';
import { cleanStore, loadReferralData } from '@/store/slices/referral';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { formatNumber } from '@/utils/amounts';
import { statusStore } from '@/wallet/status/statusStore';
import { earningsFontSize } from './earningsFontSize';

/**
 * Loads the referral data into the store when the screen appears and draws everything from there.
 * While loading or after a failure, the three figures show a dash. A failure also replaces the
 * invite code with a message and a retry button, and removes the share button. Retrying dispatches
 * the same action as the first load, so its result reaches the screen in the same way.
 */
export default function ReferralScreen({ goBack }: ScreenProps) {
  const dispatch = useAppDispatch();
  const { isLoading, fetchError, referralData } = useAppSelector((state) => state.referral);
  // Read on every render, also before anything was loaded and after a failure, so the slice must
  // always hold a `referralData` object with a `commission` in it.
  const { code, reflink, commission, totalReferrals } = referralData;
  const load = () => void dispatch(loadReferralData());
  // Runs on mount, and the cleanup dispatches `cleanStore` on unmount. The action is dispatched
  // directly because `load` is a new function on every render: as a dependency, it would make the
  // effect clean up and load again each time.
  useEffect(() => {
    void dispatch(loadReferralData());
    return () => void dispatch(cleanStore());
  }, [dispatch]);

  // Keeps the initial or leftover figures of the store from being shown as real ones. A true
  // commission of 0 still appears as a number, because only null stands for unknown.
  const isKnown = !isLoading && !fetchError;
  // `||` and not `??`, so that an empty stored referral also falls back to the default setting.
  const referrer = statusStore.referral || setting('DEFAULT_REFERRAL');
  const { borderColor } = useTheme().referral;
  return (
    <Container>
      <NavigationHeader title={t('settings.referral.title')} onBack={goBack} />
      <ScrollView contentContainerStyle={styles.content}>
        <Text size="smaller" align="center" color="common.quietText" style={styles.referrer}>
          {`${t('settings.referral.referralBy')}: ${referrer}`}
        </Text>
        <GradientCard useAngle angle={124} padding={16}>
          <Text size="average" weight="500" align="center" lineHeight={26} color="referral.secondaryText">
            {t('settings.referral.commissionText')}
          </Text>
          {fetchError ? (
            <FetchError isLoading={isLoading} onRetry={load} />
          ) : (
            <InviteCode isLoading={isLoading} code={code} link={reflink} />
          )}
        </GradientCard>
        <View style={[styles.total, { borderColor }]}>
          <Caption>{t('settings.referral.totalCommissions')}</Caption>
          <Row align="baseline">
            <Text size="button" style={styles.ticker}>
              ZEL
            </Text>
            <View style={styles.amount}>
              <Value
                raw={commission.amount}
                text={isKnown ? formatNumber(commission.amount, true, 2) : null}
                align="right"
              />
            </View>
          </Row>
        </View>
        <Row style={[styles.totals, { borderColor }]}>
          <View style={[styles.cell, styles.left, { borderColor }]}>
            <Caption>{t('settings.referral.totalSwaps')}</Caption>
            <Value raw={commission.total} text={isKnown ? String(commission.total) : null} />
          </View>
          <View style={styles.cell}>
            <Caption>{t('settings.referral.totalReferrals')}</Caption>
            <Value raw={totalReferrals} text={isKnown ? String(totalReferrals) : null} />
          </View>
        </Row>
        {!fetchError && <ReferralShareButton code={code} link={reflink} />}
        <MadeWithLove text={t('receive.madeWithLove')} />
      </ScrollView>
    </Container>
  );
}

/**
 * The spinner and the code share a box of fixed height, so the button below doesn't move when
 * loading ends. The button depends on `link` alone and stays disabled while that is empty.
 */
function InviteCode({ isLoading, code, link }: { isLoading: boolean; code: string; link: string }) {
  const { copyBackground } = useTheme().referral;
  // Copies the link, not the code shown above the button. The success message waits for the
  // clipboard, so a rejected write leads to the error message instead.
  async function copy() {
    try {
      await writeClipboard(link);
      showToast(t('settings.referral.linkCopied'));
    } catch {
      showToast(t('error.clipboardCopied'));
    }
  }
  return (
    <View style={styles.invitation}>
      <Text size="tiny" color="referral.secondaryText">
        {t('settings.referral.inviteCode')}
      </Text>
      <View style={styles.code}>
        {isLoading ? (
          <ActivityIndicatorStyled size="small" color="white" />
        ) : (
          <Text size="large" numberOfLines={1} adjustsFontSizeToFit color="referral.secondaryText">
            {code}
          </Text>
        )}
      </View>
      <Touchable
        disabled={!link}
        hitSlop={8}
        onPress={copy}
        style={[styles.copy, { backgroundColor: copyBackground }, !link && styles.disabled]}
      >
        <Text size="tiny" color="referral.text">
          {t('settings.referral.copyLink')}
        </Text>
      </Touchable>
    </View>
  );
}

/**
 * The message stays in place for as long as `fetchError` is set. If a retry is loading meanwhile,
 * the button spins and is disabled, so that further taps don't start more requests.
 */
const FetchError = ({ isLoading, onRetry }: { isLoading: boolean; onRetry: () => void }) => (
  <View style={styles.invitation}>
    <CVIcon name="info-ballon" size={48} color="referral.black" />
    <Text role="alert" size="smaller" align="center" color="referral.secondaryText">
      {t('settings.referral.fetchError')}
    </Text>
    <Touchable disabled={isLoading} onPress={onRetry} style={styles.retry}>
      <SyncButton source={refresh} loading={isLoading} padding={8} />
      <Text size="smaller" color="referral.secondaryText">
        {t('settings.referral.retry')}
      </Text>
    </Touchable>
  </View>
);

/**
 * Accepts only a string, because the text is put in capitals here. Long translations shrink to
 * stay on one line.
 */
const Caption = ({ children }: { children: string }) => (
  <Text size="tiny" numberOfLines={1} adjustsFontSizeToFit color="common.quietText" marginBottom={8}>
    {children.toUpperCase()}
  </Text>
);

/**
 * `raw` and `text` are passed separately because `raw` determines the font size, even while `text`
 * is null and a dash is drawn.
 */
interface ValueProps {
  raw: string | number;
  /** The formatted value. Null while the value isn't known. */
  text: string | null;
  align?: 'right';
}

/**
 * The size is set in two stages: `earningsFontSize` picks a starting size from `raw`, and the
 * platform then shrinks the text until it fits on one line. The lower limit is a tenth of the
 * starting size, so a size of 30 may go down to 3.
 */
const Value = ({ raw, text, align }: ValueProps) => (
  <Text
    numberOfLines={1}
    adjustsFontSizeToFit
    minimumFontScale={0.1}
    align={align}
    color={text === null ? 'common.quietText' : 'common.text'}
    style={{ fontSize: earningsFontSize(raw, FontSize) }}
  >
    {text ?? '-'}
  </Text>
);

function ReferralShareButton({ code, link }: { code: string; link: string }) {
  // Differs from `isKnown` in the screen: it tests the texts themselves. The shared message
  // contains both, so one empty text is enough to disable the button.
  const isKnown = code !== '' && link !== '';
  async function share() {
    const answer = await shareText({
      message: t('settings.referral.share.message', { code, link }),
      title: t('settings.referral.share.title'),
      dialogTitle: t('settings.referral.share.dialogTitle'),
    });
    // Only the answer 'copied' gets a message, so that the user knows the link is now on the
    // clipboard. Other answers pass silently.
    if (answer === 'copied') showToast(t('settings.referral.linkCopied'));
  }
  // `share` doesn't catch its own errors, so `onPress` does, and tells the user that nothing was
  // shared.
  return (
    <Touchable
      disabled={!isKnown}
      onPress={() => share().catch(() => showToast(t('error.notShared')))}
      style={[styles.share, !isKnown && styles.disabled]}
    >
      <CVIcon name="share" size={FontSize.small} color="common.text" />
      <Text font="bold" size="average">
        {t('settings.referral.shareText')}
      </Text>
    </Touchable>
  );
}

const MadeWithLove = ({ text }: { text: string }) => (
  <Row align="center" justify="center" style={styles.footer}>
    <Text size="mediumTiny" lineHeight={24} color="common.quietText">
      {text}
    </Text>
    <Img source={useTheme().images.peloraLogo} contentFit="contain" width={80} height={20} />
  </Row>
);

/**
 * Widths in a row add up to 100%: 20% and 80% for the ticker and the amount, 50% for each cell.
 * Padding inside `cell` doesn't widen it. The border styles set only widths; the colour comes from
 * the theme and is added where they are used. As `content` fills at least the whole height, the
 * automatic margin of `footer` keeps it at the bottom.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingHorizontal: 16 },
  referrer: { marginBottom: 16 },
  invitation: { alignItems: 'center', marginTop: 16 },
  code: { height: 40, justifyContent: 'center', marginBottom: 16 },
  copy: { width: 120, height: 30, borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
  disabled: { opacity: 0.5 },
  retry: { flexDirection: 'row', alignItems: 'center', minHeight: 44 },
  total: { height: 80, justifyContent: 'center', borderTopWidth: 1, marginTop: 16 },
  ticker: { width: '20%' },
  amount: { width: '80%' },
  totals: { height: 80, borderTopWidth: 1 },
  cell: { width: '50%', alignItems: 'center', justifyContent: 'center', paddingHorizontal: 8 },
  left: { borderRightWidth: 1 },
  share: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'center',
    gap: 10,
    minHeight: 44,
    marginTop: 20,
  },
  footer: { marginTop: 'auto', gap: 5, paddingVertical: 16 },
});
