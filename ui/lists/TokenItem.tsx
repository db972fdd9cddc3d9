/** The row of a token in lists. */
import { type ComponentProps, type ReactNode, useRef } from 'react';
import { type GestureResponderEvent, Pressable, StyleSheet } from 'react-native';
import { Row, Text, TokenImage, View } from '../kit';
import { Units } from '../tokens';

type Press = (event: GestureResponderEvent) => void;
type Picture = ComponentProps<typeof TokenImage>['source'];

interface Props {
  icon: Picture;
  name: string;
  testID: string;
  familyIcon?: Picture;
  badgeLabel?: string | null;
  /** The second line of the row. */
  displayName?: string;
  onPress?: Press;
  disabled?: boolean;
  centerComponent?: () => ReactNode;
  rightComponent?: () => ReactNode;
}

export function TokenItem({
  icon,
  name,
  testID,
  familyIcon,
  badgeLabel,
  displayName,
  onPress,
  disabled,
  centerComponent,
  rightComponent,
}: Props) {
  const press = useDebouncedPress(onPress);
  const badge = badgeLabel ? <TokenBadge label={badgeLabel} /> : null;
  return (
    <TokenItemWrap onPress={onPress && press} disabled={disabled} testID={testID}>
      <Row flex={1} align="center" style={styles.token}>
        <TokenImage source={icon} sourceFamily={familyIcon} />
        <View height={50} flex={1} justify="center">
          <Row align="center" paddingBottom="xsmall">
            <Text lineHeight={24} marginRight="small" numberOfLines={1} style={styles.name}>
              {name}
            </Text>
            {displayName ? badge : null}
          </Row>
          {displayName ? (
            <Text
              size="tiny"
              font="regular"
              color="components.tokenItem.displayName"
              numberOfLines={1}
              ellipsizeMode="middle"
              style={styles.displayName}
            >
              {displayName}
            </Text>
          ) : (
            badge
          )}
        </View>
      </Row>
      {centerComponent && <View flex={0.6}>{centerComponent()}</View>}
      {rightComponent && (
        <View flex={1} align="flex-end">
          {rightComponent()}
        </View>
      )}
    </TokenItemWrap>
  );
}

/** Distance from one row to the next. With this known height, lists can place rows without measuring them. */
TokenItem.ITEM_HEIGHT = 80;

const DEBOUNCE_MS = 250;

/**
 * Debounces taps: `onPress` is called 250 ms after the last of several quick taps, so that a double tap doesn't open a
 * screen twice. If the row shows another token by then, the `onPress` from the time of the last tap is still the one
 * called.
 */
function useDebouncedPress(onPress?: Press): Press {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  return (event) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => onPress?.(event), DEBOUNCE_MS);
  };
}

interface WrapProps {
  onPress?: Press;
  disabled?: boolean;
  testID?: string;
  children: ReactNode;
}

/**
 * The box around a row's content. Rendered as a button only if `onPress` is given, because otherwise the row may
 * contain buttons, and buttons must not be nested. Screen readers read out the texts in the row.
 */
export const TokenItemWrap = ({ onPress, disabled, testID, children }: WrapProps) =>
  onPress ? (
    <Pressable
      role="button"
      testID={testID}
      disabled={disabled}
      onPress={onPress}
      android_ripple={{ foreground: true }}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      {children}
    </Pressable>
  ) : (
    <View testID={testID} style={styles.row}>
      {children}
    </View>
  );

const TokenBadge = ({ label }: { label: string }) => (
  <View
    width={48}
    height={16}
    borderRadius={8}
    borderWidth={1}
    borderColor="components.tokenItem.badgeLabel"
    justify="center"
  >
    <Text size="xtiny" color="components.tokenItem.badgeLabel" align="center" numberOfLines={1}>
      {label}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  row: {
    height: 65,
    marginBottom: 15,
    /** Widens the row beyond its texts, so that the focus ring doesn't touch them. */
    marginHorizontal: -8,
    paddingHorizontal: 8,
    borderRadius: 8,
    flexDirection: 'row',
    justifyContent: 'space-between',
    alignItems: 'center',
  },
  pressed: { opacity: 0.6 },
  token: { gap: Units.px(15) },
  name: { flexShrink: 1 },
  displayName: { maxWidth: 132 },
});
