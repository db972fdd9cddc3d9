/*
 * Draws a single-choice control that keeps no state of its own. The caller passes the chosen value
 * in `itemSelected`, a press reports a value through `onItemPress`, and the highlight moves only
 * when the caller passes the new value back. Exactly the option whose value equals `itemSelected`
 * counts as selected, for the colours as well as for the accessibility state.
 */
import type { IconName } from '@ui/icons/CVIcon';
import { CVIcon, Gradient, Row, Text, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import type { ComponentProps } from 'react';
import { StyleSheet } from 'react-native';

interface Props<Value> {
  /**
   * `value` is also the React key, so it must be unique within the list.
   */
  options: readonly { label: string; value: Value; icon?: IconName; testID?: string }[];
  itemSelected: Value;
  /**
   * Also called when the selected tile is pressed again, so the handler has to cope with a
   * repeated value.
   */
  onItemPress: (value: Value) => void;
  minWidth?: number;
  textSize?: ComponentProps<typeof Text>['size'];
  textWeight?: ComponentProps<typeof Text>['weight'];
}

/** A few options side by side, of which the user selects one. The selected option has a gradient as its background. */
export function GradientTiles<Value extends string>({
  options,
  itemSelected,
  onItemPress,
  minWidth = 110,
  textSize = 'tiny',
  textWeight = '500',
}: Props<Value>) {
  const { common } = useTheme();
  return (
    <Row role="radiogroup" align="center" justify="center">
      {options.map(({ label, value, icon, testID }, index) => {
        const isSelected = value === itemSelected;
        // Only the outer corners of the group are rounded. With three options, index 0 gets
        // `first`, index 2 gets `last` and index 1 neither; a single option gets both.
        const ends = [
          index === 0 && styles.first,
          index === options.length - 1 && styles.last,
          { minWidth, borderColor: common.background },
        ];
        return (
          <Touchable
            key={value}
            role="radio"
            aria-checked={isSelected}
            aria-label={label}
            testID={testID}
            onPress={() => onItemPress(value)}
          >
            <Gradient
              colors={isSelected ? undefined : [common.secondaryBackground, common.secondaryBackground]}
              style={[styles.tile, ...ends]}
            >
              {icon && <CVIcon name={icon} size={12} color={isSelected ? 'white' : 'components.gradientTiles.icon'} />}
              <Text
                size={textSize}
                weight={textWeight}
                numberOfLines={1}
                color={isSelected ? 'white' : 'components.gradientTiles.text'}
              >
                {label}
              </Text>
            </Gradient>
          </Touchable>
        );
      })}
    </Row>
  );
}

const styles = StyleSheet.create({
  tile: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 12,
    borderWidth: StyleSheet.hairlineWidth,
  },
  first: { borderTopLeftRadius: 4, borderBottomLeftRadius: 4 },
  last: { borderTopRightRadius: 4, borderBottomRightRadius: 4 },
});
