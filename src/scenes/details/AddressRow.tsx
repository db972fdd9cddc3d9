import { CVIcon, Row, Text, Touchable } from '@ui/kit';
import { ItemWrapper, WholeAddress } from '@ui/sendSummary';
import { StyleSheet, View } from 'react-native';
import { ALIAS_ADDRESS_REWARDS, REWARDS_ADDRESS } from '@/config/tokens';
import { t } from '@/i18n/translator';

interface Props {
  side: 'to' | 'from';
  /**
   * Senders or receivers. The caller has already replaced known addresses by their aliases, but only on chains such as
   * Bitcoin. On other chains, these are always addresses.
   */
  entries: readonly string[];
  confirmed: boolean;
  /**
   * Called with the first entry when the user taps the row. If the first entry is an alias, the row can't be tapped.
   */
  onPress: (address: string) => void;
}

const ICONS = {
  to: { icon: 'transfer-up', confirmedColor: 'common.successText' },
  from: { icon: 'transfer-down', confirmedColor: 'common.errorText' },
} as const;

/** Row with the receivers or senders of a transaction. If the first entry is an address, the row can be tapped. */
export function AddressRow({ side, entries, confirmed, onPress }: Props) {
  const [first] = entries;
  if (!first) return null;
  const { icon, confirmedColor } = ICONS[side];
  const row = (
    <ItemWrapper label={t(`transactionDetail.${side}`)}>
      <Row align="center" style={styles.row}>
        <View style={styles.entries}>
          {entries.map((entry, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: one address may stand there twice.
            <Entry key={index} text={entry === REWARDS_ADDRESS ? ALIAS_ADDRESS_REWARDS : entry} />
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

/** Shows a long address in full, over several lines. Aliases are shown unchanged. */
const Entry = ({ text }: { text: string }) =>
  /^[\w:]{25,}$/.test(text) ? (
    <WholeAddress address={text} />
  ) : (
    <Text size="xsmall" align="right" color="components.itemWrapper.textColor">
      {text}
    </Text>
  );

const styles = StyleSheet.create({ row: { gap: 8 }, entries: { alignItems: 'flex-end', gap: 8 } });
