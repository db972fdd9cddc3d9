import { CVIcon, Row, Text, Touchable } from '@ui/kit';
import { Family, useTheme } from '@ui/theme';
import { getAdjustedFontSize } from '@ui/tokens';
import { ACCOUNT_TYPE, type CoinId } from '@wallet-sdk/coins';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { shortenString } from '@/utils/texts';

interface Props {
  item: { name: string; address: string; alias?: string | null; type?: number };
  index?: number;
  selected?: boolean;
  /** Of the left edge. */
  borderColor?: string;
  /** Dimmed. */
  hide?: boolean;
  disabled?: boolean;
  rightContent?: () => ReactNode;
  onCardPress: () => void;
}

/** The colour by which the accounts and contacts of a chain are told apart. */
export const familyColor = (family: CoinId | null) => (family ? Family[family]?.[0] : undefined);

/** An account or a contact in a list. */
export function AddressBookCard({
  item,
  index,
  selected,
  borderColor,
  hide,
  disabled,
  rightContent,
  onCardPress,
}: Props) {
  const { cardSelectedBg, accountInfo } = useTheme().components.addressBook.addressCard;
  const info = { font: 'regular', color: accountInfo, numberOfLines: 1 } as const;
  return (
    <Touchable
      testID={`select-account-${index}`}
      disabled={disabled}
      onPress={onCardPress}
      style={[styles.wrapper, selected && { backgroundColor: cardSelectedBg }]}
    >
      <View style={[styles.card, { borderLeftColor: borderColor, opacity: hide ? 0.5 : 1 }]}>
        <View style={styles.left}>
          <Row align="center">
            <Text numberOfLines={1} style={styles.name}>
              {item.name}
            </Text>
            {item.type === ACCOUNT_TYPE.READONLY && (
              <CVIcon name="visible" size={16} color={accountInfo} style={styles.eye} />
            )}
          </Row>
          {item.alias ? (
            <Text {...info} lineHeight={16} style={styles.alias}>
              {item.alias}
            </Text>
          ) : null}
          <Text {...info} style={styles.address}>
            {shortenString(item.address)}
          </Text>
        </View>
        {rightContent && <View style={styles.right}>{rightContent()}</View>}
      </View>
    </Touchable>
  );
}

AddressBookCard.HEIGHT = 64;

const styles = StyleSheet.create({
  wrapper: { justifyContent: 'center', paddingVertical: 4 },
  card: { height: 56, borderLeftWidth: 2, paddingLeft: 24, flexDirection: 'row', alignItems: 'center' },
  /** What stands beside it is whole; the name makes room. */
  left: { flex: 1, minWidth: 0 },
  right: { flexShrink: 0, maxWidth: '70%', marginLeft: 12 },
  name: { flexShrink: 1, fontSize: getAdjustedFontSize(14), letterSpacing: 0 },
  eye: { marginLeft: 17 },
  alias: { fontSize: getAdjustedFontSize(12) },
  address: { fontSize: getAdjustedFontSize(11) },
});
