import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { Text, Touchable, View } from '../kit';
import { type Color, Colors } from '../theme';
import { ButtonSize, type ButtonSizeStep, type FontSizeStep, Colors as tokenColors } from '../tokens';
import { CountBadge, Spinner } from './parts';

interface Props {
  /** The caption. */
  children: ReactNode;
  onPress: () => void;
  disabled?: boolean;
  /** Shows a spinner and ignores presses. */
  loading?: boolean;
  size?: ButtonSizeStep;
  width?: number;
  /** Makes the button as wide as its parent. By default it is as wide as its content. */
  full?: boolean;
  textSize?: FontSizeStep;
  textColor?: Color;
  textStyle?: StyleProp<TextStyle>;
  containerProps?: StyleProp<ViewStyle>;
  /** A count, shown at the right end. */
  badgeValue?: number | string;
  testID?: string;
}

/** Button for a less important action, such as "Skip" or "Read more". */
export const SecondaryButton = ({
  children,
  onPress,
  disabled = false,
  loading = false,
  size = 'small',
  width,
  full = false,
  textSize = 'smaller',
  textColor = 'white',
  textStyle,
  containerProps,
  badgeValue,
  testID,
}: Props) => (
  <Touchable
    onPress={loading ? undefined : onPress}
    disabled={disabled}
    aria-busy={loading}
    testID={testID}
    style={[styles.button, full && styles.full, disabled && styles.disabled, containerProps]}
  >
    <View vertical align="center" justify="center" width={width} height={ButtonSize[size]}>
      {loading && <Spinner color="white" />}
      <Text
        align="center"
        numberOfLines={1}
        adjustsFontSizeToFit
        size={textSize}
        color={textColor}
        style={[styles.caption, textStyle]}
      >
        {children}
      </Text>
    </View>
    {badgeValue ? (
      <CountBadge background={tokenColors.lighterBackground}>
        <Text color="white">{badgeValue}</Text>
      </CountBadge>
    ) : null}
  </Touchable>
);

const styles = StyleSheet.create({
  button: {
    alignItems: 'center',
    justifyContent: 'center',
    alignSelf: 'center',
    maxWidth: '100%',
    backgroundColor: Colors.darkModerateBlue,
    borderRadius: 8,
    paddingVertical: 8,
    paddingHorizontal: 25,
  },
  full: { alignSelf: 'stretch' },
  disabled: { opacity: 0.4 },
  caption: { flexShrink: 1 },
});
