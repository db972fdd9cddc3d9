/** A token with a switch, or with what the user has of it. */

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
  /** Marks the choice that was made before. */
  selected?: boolean;
  onPress?: () => void;
  /** Shows the switch, in the place of the balance. */
  toogleVisible?: boolean;
  toogleValue?: boolean;
  /** The switch is on, and stays so. */
  toogleDisabled?: boolean;
  onToogleSwitch?: (change: { id: string; value: boolean }) => void;
  showPrice?: boolean;
  displayValue?: string;
  displayPrice?: string;
  /** Before the price. */
  sign?: string;
  currency?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

export function TokenListRow({ name, displayName, selected = false, onPress, style, testID, ...row }: Props) {
  const { cardSelectedBg } = useTheme().components.addressBook.addressCard;
  const look = [styles.row, selected && { backgroundColor: cardSelectedBg }, style];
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
  // A row with a switch is no button of its own.
  return onPress ? (
    <Touchable role="button" aria-selected={selected} onPress={onPress} testID={testID} style={look}>
      {content}
    </Touchable>
  ) : (
    <View testID={testID} style={look}>
      {content}
    </View>
  );
}

/** From one row to the next: lists place rows by it, without measuring. */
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
