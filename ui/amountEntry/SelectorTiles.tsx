import { type StyleProp, StyleSheet, View as ToolkitView, type ViewStyle } from 'react-native';
import type { IconName } from '../icons/CVIcon';
import { CVIcon, Gradient, Row, Text, Touchable } from '../kit';
import { useTheme } from '../theme';

export interface TileOption<Value> {
  label?: string;
  value: Value;
  icon?: IconName;
  /** Name for screen readers, needed if the tile has no label. */
  spokenName?: string;
  testID?: string;
}

interface Props<Value> {
  options: readonly TileOption<Value>[];
  onItemPress: (value: Value) => void;
  disabled?: boolean;
  /** Label or value of the selected tile, which can't be pressed. */
  itemSelected?: string | number;
  /**
   * True if the clipboard contains something to paste. Highlights the paste tile, which is the tile with the value 2.
   */
  hasClipboardValue?: boolean;
  borderRadius?: number;
  styleContainer?: StyleProp<ViewStyle>;
  styleOption?: StyleProp<ViewStyle>;
}

const PASTE = 2;

/** A row of tiles of the same size, each with a label, an icon or both. */
export function SelectorTiles<Value extends string | number>({
  options,
  onItemPress,
  disabled = false,
  itemSelected,
  hasClipboardValue = false,
  borderRadius = 5,
  styleContainer,
  styleOption,
}: Props<Value>) {
  const { darkBg, lightBg } = useTheme().components.selectorTile;
  return (
    <Row testID="percentage-selector" align="center" style={[styles.row, disabled && styles.disabled, styleContainer]}>
      {options.map(({ label, value, icon, spokenName, testID }) => {
        const selected = itemSelected !== undefined && (itemSelected === label || itemSelected === value);
        const isHighlighted = hasClipboardValue && value === PASTE;
        const face = (
          <ToolkitView
            style={[styles.face, { backgroundColor: selected ? lightBg : darkBg }, isHighlighted && { borderRadius }]}
          >
            {icon && (
              <CVIcon name={icon} size={20} color={isHighlighted ? undefined : 'components.selectorTile.icon'} />
            )}
            {label ? (
              <Text
                font="bold"
                size="tiny"
                numberOfLines={1}
                color={isHighlighted ? undefined : 'components.selectorTile.text'}
              >
                {label}
              </Text>
            ) : null}
          </ToolkitView>
        );
        return (
          <Touchable
            key={value}
            testID={testID}
            aria-label={spokenName}
            aria-pressed={selected}
            disabled={disabled || selected}
            hitSlop={HIT_SLOP}
            onPress={() => onItemPress(value)}
            style={[
              { flexGrow: 1 / options.length, borderRadius, backgroundColor: selected ? lightBg : darkBg },
              styleOption,
            ]}
          >
            {isHighlighted ? (
              <Gradient start={LOWER_LEFT} end={UPPER_RIGHT} style={{ padding: 1, borderRadius }}>
                {face}
              </Gradient>
            ) : (
              face
            )}
          </Touchable>
        );
      })}
    </Row>
  );
}

/**
 * Extends the touch area of a tile by 4 points above and below, because the tiles themselves are too small to hit
 * reliably.
 */
const HIT_SLOP = { top: 4, bottom: 4 };
const LOWER_LEFT = { x: 0, y: 1 };
const UPPER_RIGHT = { x: 1, y: 0 };

const styles = StyleSheet.create({
  row: { gap: 5, alignSelf: 'stretch' },
  disabled: { opacity: 0.4 },
  face: { padding: 12, borderRadius: 5, alignItems: 'center', justifyContent: 'center' },
});
