/** A row of rounded buttons ("chips") of which one is selected, such as tabs, coins or periods. */
import { ScrollView, StyleSheet } from 'react-native';
import { Gradient, Text, Touchable, View } from '../kit';
import type { Color, Gradient as GradientValue } from '../theme';
import { type FontSizeStep, Spacing } from '../tokens';

interface ChipItem<Value> {
  /** Shown in upper case. */
  label: string;
  value: Value;
  key?: string;
}

interface ChipStyle {
  disabled?: boolean;
  /** Text colour of chips that aren't selected. */
  unselectedColor?: Color | '';
  background?: Color;
  /** Colours of the outline of chips that aren't selected. */
  colors?: GradientValue;
  width?: number | 'auto';
  size?: FontSizeStep;
}

interface Props<Value> extends ChipStyle {
  items?: readonly ChipItem<Value>[];
  selected?: Value;
  onPress?: (value: Value) => void;
  scrollEnabled?: boolean;
}

export const ChipSelector = <Value extends string | number>({
  items = [],
  selected,
  onPress,
  scrollEnabled = true,
  ...chipStyle
}: Props<Value>) => (
  <ScrollView
    horizontal
    role="tablist"
    scrollEnabled={scrollEnabled}
    showsHorizontalScrollIndicator={false}
    keyboardShouldPersistTaps="always"
    keyboardDismissMode="on-drag"
    style={styles.list}
    contentContainerStyle={styles.chips}
  >
    {items.map((item) => (
      <ChipSelectorItem
        key={item.key ?? item.value}
        item={item}
        selected={selected}
        onPress={onPress}
        radius={16}
        {...chipStyle}
      />
    ))}
  </ScrollView>
);

interface ItemProps<Value> extends ChipStyle {
  item: ChipItem<Value>;
  selected?: Value;
  onPress?: (value: Value) => void;
  radius?: number;
}

export function ChipSelectorItem<Value extends string | number>({
  item,
  selected,
  onPress,
  disabled = false,
  unselectedColor,
  background = 'common.background',
  colors = 'common.gradient.background',
  width = 120,
  radius = 8,
  size = 'xtiny',
}: ItemProps<Value>) {
  const isSelected = selected === item.value;
  return (
    <Touchable
      role="tab"
      aria-selected={isSelected}
      disabled={disabled}
      onPress={() => onPress?.(item.value)}
      style={[styles.touchArea, { width }]}
    >
      <Gradient
        colors={isSelected ? undefined : colors}
        end={LEFT_TO_RIGHT}
        style={[styles.outline, { borderRadius: radius }]}
      >
        <View height={20} borderRadius={radius} background={background} align="center" justify="center">
          <Text
            numberOfLines={1}
            size={size}
            lineHeight={16}
            letterSpacing={0.67}
            textTransform="uppercase"
            color={(!isSelected && unselectedColor) || 'common.text'}
            opacity={disabled ? 0.5 : 1}
            style={styles.label}
          >
            {item.label}
          </Text>
        </View>
      </Gradient>
    </Touchable>
  );
}

const LEFT_TO_RIGHT = { x: 1, y: 0 };

const styles = StyleSheet.create({
  /**
   * Extends the touch area above and below a chip. `hitSlop` can't do this here: the scrolling row cuts off everything
   * outside of its bounds.
   */
  touchArea: { paddingVertical: 11 },
  list: { flexGrow: 0, flexShrink: 0, marginVertical: -11 },
  chips: { gap: Spacing.medium },
  outline: { padding: 1 },
  label: { paddingHorizontal: 16 },
});
