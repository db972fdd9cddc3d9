/**
 * Dialog that explains that the fees for a token are paid in the coin of its chain. Appears when the balance screen
 * shows a token, until the user turns the dialog off for this chain.
 */
import { AlertModal } from '@ui/feedback';
import { Img, Row, Text } from '@ui/kit';
import { LabeledToggle } from '@ui/toggles';
import { ScreenSize } from '@ui/tokens';
import { type CoinId, tickerOf } from '@wallet-sdk/coins';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translator';
import { shortName } from '@/utils/texts';
import { TokenIcons } from '@/utils/tokenIcons';
import type { ExplainFee } from '@/wallet/status/schema';
import { statusStore } from '@/wallet/status/statusStore';

interface Props {
  tokenName: string;
  tokenId: string;
  family: CoinId;
  showModal: boolean;
  /** Called when the user closes the explanation. */
  onPress: () => void;
}

const SWITCH_BACK = 500;

export function ExplainFeeModal({ tokenName, tokenId, family, showModal, onPress }: Props) {
  const [explanation, setExplanation] = useState<ExplainFee>();
  const [isLast, setLast] = useState(false);
  // Reads the explanation again for each token, because the wallet may have stored it only after this screen was opened.
  useEffect(() => {
    if (tokenId) setExplanation(statusStore.getExplainFee(family));
  }, [tokenId, family]);

  function close() {
    if (isLast) {
      statusStore.setExplainFee(family, false);
      setExplanation(statusStore.getExplainFee(family));
    }
    onPress();
    // Resets the switch that turns the dialog off, but only after the dialog has faded out. Otherwise, the user would
    // see the switch move.
    setTimeout(() => setLast(false), SWITCH_BACK);
  }

  const isToken = tokenId !== String(family);
  const { familyName = '', mainAssetAbbr = '', show = false } = explanation ?? {};
  return (
    <AlertModal
      showModal={showModal && isToken && show}
      title={t('explainFee.title', { tokenName: shortName(tokenName), familyName })}
      message={
        <View style={styles.content}>
          <Row align="center" justify="space-between">
            <Text size="smaller" color="common.quietText" style={styles.subTitle}>
              {t('explainFee.subTitle', { mainAssetAbbr })}
            </Text>
            <Img source={{ uri: TokenIcons.getFamilyIcon(family) }} width={ICON} height={ICON} />
          </Row>
          <Text font="regular" size="smaller" color="common.quietText" style={styles.description}>
            {t(`explainFee.description${tickerOf(family)}` as TextKey)}
          </Text>
          <LabeledToggle label={t('explainFee.toggle')} value={isLast} onSyncPress={setLast} paddingY="small" />
        </View>
      }
      buttonText={t('explainFee.button')}
      onPress={close}
    />
  );
}

const WIDTH = Math.min(0.9 * ScreenSize.width, 328) - 64;
const ICON = 0.12 * WIDTH;

const styles = StyleSheet.create({
  content: { width: WIDTH, gap: 8 },
  subTitle: { width: 0.78 * WIDTH, maxWidth: 206 },
  description: { lineHeight: 20 },
});
