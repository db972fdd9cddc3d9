import { CVIcon, Row, Text, Touchable } from '@ui/kit';
import { Family, useTheme } from '@ui/theme';
import { getAdjustedFontSize } from '@ui/tokens';
import { ACCOUNT_TYPE, type CoinId } from '@wallet-sdk/coins';
import type { ComponentProps, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { shortenString } from '@/utils/texts';

interface Props {
  item: { name: string; address: string; alias?: string | null; type?: number };
  index?: number;
  selected?: boolean;
  /** Colour of the card's left edge, which marks the chain. */
  borderColor?: string;
  /** If true, the card is dimmed, for example because the account is hidden. */
  hide?: boolean;
  disabled?: boolean;
  rightContent?: () => ReactNode;
  onCardPress: () => void;
}

/** Returns the colour that marks accounts and contacts of this chain in lists. */
export const familyColor = (family: CoinId | null) => (family ? Family[family]?.[0] : undefined);

/** Card of an account or a contact in a list. */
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
  const info: ComponentProps<typeof Text> = { font: 'regular', color: accountInfo, numberOfLines: 1 };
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
  /** A long name is cut off, so that the content on the right, such as the balance, is always shown in full. */
  left: { flex: 1, minWidth: 0 },
  right: { flexShrink: 0, maxWidth: '70%', marginLeft: 12 },
  name: { flexShrink: 1, fontSize: getAdjustedFontSize(14), letterSpacing: 0 },
  eye: { marginLeft: 17 },
  alias: { fontSize: getAdjustedFontSize(12) },
  address: { fontSize: getAdjustedFontSize(11) },
});
