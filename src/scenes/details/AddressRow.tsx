import { CVIcon, Row, Text, Touchable } from '@ui/kit';
import { ItemWrapper } from '@ui/sendSummary';
import { StyleSheet, View } from 'react-native';
import { ALIAS_ADDRESS_REWARDS, REWARDS_ADDRESS } from '@/config/tokens';
import { t } from '@/i18n/translator';
import { shortenString } from '@/utils/texts';

interface Props {
  side: 'to' | 'from';
  /** Addresses, or the names that the wallet knows them by. */
  entries: readonly string[];
  confirmed: boolean;
  /** With the first entry, unless it is a name. */
  onPress: (address: string) => void;
}

const LOOKS = {
  to: { icon: 'transfer-up', confirmedColor: 'common.successText' },
  from: { icon: 'transfer-down', confirmedColor: 'common.errorText' },
} as const;

/** Who gets a transaction's amount, or who gave it. */
export function AddressRow({ side, entries, confirmed, onPress }: Props) {
  const [first] = entries;
  if (!first) return null;
  const { icon, confirmedColor } = LOOKS[side];
  const row = (
    <ItemWrapper label={t(`transactionDetail.${side}`)}>
      <Row align="center" style={styles.row}>
        <View>
          {entries.map((entry, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: one address may stand there twice.
            <Text key={index} size="xsmall" align="right" color="components.itemWrapper.textColor">
              {shortenString(entry === REWARDS_ADDRESS ? ALIAS_ADDRESS_REWARDS : entry)}
            </Text>
          ))}
        </View>
        <CVIcon name={icon} size={26} color={confirmed ? confirmedColor : 'transactionDetails.defaultIcon'} />
      </Row>
    </ItemWrapper>
  );
  return first.includes('@') ? (
    row
  ) : (
    <Touchable testID={`transaction-detail-${side}`} onPress={() => onPress(first)}>
      {row}
    </Touchable>
  );
}

const styles = StyleSheet.create({ row: { gap: 8 } });
