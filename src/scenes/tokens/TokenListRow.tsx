/** A row in a list of tokens. Shows the token with the user's balance, or with a switch. */

import { Text, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { Toggle } from '@ui/toggles';
import { Spacing } from '@ui/tokens';
import type { CoinId } from '@wallet-sdk/coins';
import type { ComponentProps } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { TokenAvatar } from './TokenAvatar';

interface Props {
  id: string;
  name: string;
  icon: ComponentProps<typeof TokenAvatar>['source'];
  family?: CoinId;
  displayName?: string;
  /** True if the token is currently selected. Its row is highlighted. */
  selected?: boolean;
  onPress?: () => void;
  /** If true, the row shows a switch instead of the balance. */
  toogleVisible?: boolean;
  toogleValue?: boolean;
  /** If true, the switch is always on, and the user can't change it. */
  toogleDisabled?: boolean;
  onToogleSwitch?: (change: { id: string; value: boolean }) => void;
  showPrice?: boolean;
  displayValue?: string;
  displayPrice?: string;
  /** Text before the price, such as "≈". */
  sign?: string;
  currency?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

export function TokenListRow({ name, displayName, selected = false, onPress, style, testID, ...row }: Props) {
  const { cardSelectedBg } = useTheme().components.addressBook.addressCard;
  const rowStyle = [styles.row, selected && { backgroundColor: cardSelectedBg }, style];
  const content = (
    <>
      <View style={styles.token}>
        <TokenAvatar source={row.icon} family={row.family} />
        <View style={styles.names}>
          <Text size="small" numberOfLines={1}>
            {name}
          </Text>
          {displayName ? (
            <Text size="tiny" color="common.quietText" numberOfLines={1} ellipsizeMode="middle" style={styles.second}>
              {displayName}
            </Text>
          ) : null}
        </View>
      </View>
      <End name={name} {...row} />
    </>
  );
  // Only a row with `onPress` is a button. In a row with a switch, only the switch can be pressed.
  return onPress ? (
    <Touchable role="button" aria-selected={selected} onPress={onPress} testID={testID} style={rowStyle}>
      {content}
    </Touchable>
  ) : (
    <View testID={testID} style={rowStyle}>
      {content}
    </View>
  );
}

/** Height of a row. Lists use this number to position their rows without measuring them. */
TokenListRow.ITEM_HEIGHT = 70;

const NOTHING = '0.00';

function End({
  id,
  name,
  toogleVisible = false,
  toogleValue = false,
  toogleDisabled = false,
  onToogleSwitch,
  showPrice = true,
  displayValue,
  displayPrice = NOTHING,
  sign = '',
  currency = 'USD',
}: Props | Omit<Props, 'icon'>) {
  if (toogleVisible) {
    return (
      <Toggle
        name={name}
        value={toogleDisabled || toogleValue}
        disabled={toogleDisabled}
        onSyncPress={(value) => onToogleSwitch?.({ id, value })}
      />
    );
  }
  if (!showPrice) return null;
  return (
    <View style={styles.amounts}>
      <Text size="small" numberOfLines={1} adjustsFontSizeToFit>
        {displayValue}
      </Text>
      {displayPrice !== NOTHING && (
        <Text size="tiny" weight="400" color="common.quietText" numberOfLines={1}>
          {`${sign} ${displayPrice} ${currency}`.trim()}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    height: TokenListRow.ITEM_HEIGHT,
    paddingHorizontal: 5,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
  },
  token: { flex: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center', gap: Spacing.medium },
  names: { flex: 1, minWidth: 0, gap: 4 },
  second: { maxWidth: 132 },
  amounts: { alignItems: 'flex-end', gap: 4, maxWidth: '55%' },
});
