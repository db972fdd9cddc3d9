/*
 * Draws a square of 32 by 32 with a centred icon and gives feedback while it is pressed, either
 * through another background or through lower opacity. Properties of the caller go on to
 * `Pressable` and can replace the defaults for `role` and `hitSlop`. The style comes after them
 * and is left out of `Props`, so it stays under this component's control.
 */
import type { IconName } from '@ui/icons/CVIcon';
import { CVIcon } from '@ui/kit';
import { resolveColor } from '@ui/kit/colors';
import { TouchArea, type TouchableProps } from '@ui/kit/pressables';
import { type Color, useTheme } from '@ui/theme';
import { Pressable, StyleSheet } from 'react-native';

interface Props extends Omit<TouchableProps, 'children' | 'style'> {
  'aria-label': string;
  icon: IconName;
  iconSize?: number;
  iconColor?: Color;
  /** If true, a press changes the button's background. Otherwise, the button fades while pressed. */
  highlight?: boolean;
  /**
   * Name of a theme colour, resolved on each render. With `highlight`, the border colour replaces
   * it during a press.
   */
  background?: Color;
}

/** Small square button with an icon. */
export function IconSquareButton({
  icon,
  iconSize = 16,
  iconColor,
  highlight = false,
  background = 'common.secondaryBackground',
  onPress,
  ...touchable
}: Props) {
  const theme = useTheme();
  // The shadow appends `80` to `secondaryBackground` as the alpha value, about 50%, so this colour
  // must be a hex value of six digits.
  const { secondaryBackground, borderColor } = theme.common;
  return (
    <Pressable
      role="button"
      hitSlop={8}
      onPress={onPress && (() => onPress())}
      {...touchable}
      style={({ pressed }) => [
        styles.square,
        {
          backgroundColor: pressed && highlight ? borderColor : resolveColor(background, theme),
          boxShadow: `0px 1px 4px ${secondaryBackground}80`,
        },
        pressed && !highlight && styles.faded,
      ]}
    >
      <TouchArea around={8} />
      <CVIcon name={icon} size={iconSize} color={iconColor} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  square: { width: 32, height: 32, borderRadius: 4, elevation: 1, alignItems: 'center', justifyContent: 'center' },
  faded: { opacity: 0.6 },
});
