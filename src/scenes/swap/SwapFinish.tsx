/** Shown after the exchange has accepted a swap. The user can copy the swap's id. */
import { GradientButton } from '@ui/buttons';
import { Container, CVIcon, Text, Touchable } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { Announcement } from '@/platform/announce';
import { writeClipboard } from '@/platform/clipboard';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { showToast } from '@/platform/toast';
import type { SwapResult } from '@/services/swap/exchange';
import { showBalance } from '@/store/openers';

/**
 * Both ways out of this screen, the button and the back key, go through `leave`, so they share one
 * guard. The only data is `result`; nothing is fetched here.
 */
export default function SwapFinish({ result }: { result: SwapResult }) {
  // `||` rather than `??` lets an empty `broadcastId` fall through to `hash`. The final empty
  // string keeps `id` a string for both the text and the clipboard.
  const id = result.broadcastId || result.hash || '';
  const outcome = t(result.success ? 'swap.finish.sucessSwap' : 'swap.finish.failSwap');
  // A ref changes at once and without a render, so a second press that comes before the next
  // render already sees it. With state, two quick presses could both call `showBalance`.
  const isLeft = useRef(false);
  function leave() {
    if (isLeft.current) return;
    isLeft.current = true;
    void showBalance();
  }
  useBackKey(leave);

  // The failure handler is the second argument of `then`, so it answers only for the clipboard
  // write. An error thrown while showing the success toast doesn't lead to the failure toast.
  const copy = () =>
    writeClipboard(id).then(
      () => showToast(t('swap.finish.clipboardCopied')),
      () => showToast(t('error.clipboardCopied')),
    );

  return (
    <Container>
      <View style={styles.content}>
        <CVIcon name="check" size={56} color="transactionDetails.confirmed" />
        <Text role="heading" size="average" lineHeight={28} align="center">
          {outcome}
        </Text>
        <Announcement>{outcome}</Announcement>
        <View style={styles.id}>
          <Text size="xsmall" align="center" color="common.quietText">
            {t(result.hash ? 'swap.finish.hashIdLabel' : 'swap.finish.broadcastId')}
          </Text>
          <Touchable hitSlop={6} onPress={copy} testID="swap-id" style={styles.copy}>
            <Text size="xsmall" align="center" color="common.quietText" style={styles.text}>
              {id}
            </Text>
            <CVIcon name="copy" size={16} color="common.quietText" />
          </Touchable>
        </View>
      </View>
      <View style={styles.action}>
        <GradientButton text={t('swap.button.gotIt')} onPress={leave} testID="swap-convert-button" />
      </View>
    </Container>
  );
}

/**
 * `flexShrink` and `minWidth` in `text` let a long id wrap within its row instead of pushing the
 * copy icon out.
 */
const styles = StyleSheet.create({
  content: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: Spacing.large, gap: Spacing.big },
  id: { alignSelf: 'stretch', gap: 8 },
  copy: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 10, padding: 8 },
  text: { flexShrink: 1, minWidth: 0 },
  action: { padding: Spacing.medium },
});
