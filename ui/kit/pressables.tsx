/** `Touchable`, the base of everything that can be pressed, and the small buttons made from it. */
import type { ComponentProps, ReactNode } from 'react';
import { Pressable, type StyleProp, StyleSheet, View as ToolkitView, type ViewStyle } from 'react-native';
import { deviceOS } from '@/platform/device';
import { spaceKey } from '@/platform/spaceKey';
import type { LiteralColor } from '../theme';
import { Colors, type SpacingStep } from '../tokens';
import { background, borderColor } from './colors';
import { type Length, step, toLength } from './lengths';
import { type Layer, styled } from './styled';
import { Text } from './texts';

export type TouchableProps = Omit<ComponentProps<typeof Pressable>, 'style' | 'onPress' | 'children'> & {
  /**
   * Plain nodes only, without the function form that `Pressable` allows, because `Touchable`
   * renders the children next to a `TouchArea`.
   */
  children?: ReactNode;
  /**
   * Receives no event: `Touchable` wraps the handler so that it is called without arguments. A
   * function with an optional first parameter can therefore be passed directly.
   */
  onPress?: () => void;
  /**
   * A style rather than a function of the pressed state, because `Touchable` supplies that
   * function itself to add the dimming.
   */
  style?: StyleProp<ViewStyle>;
};

/**
 * Enlarges the touch area of a small control when the wallet runs in a web browser, where `hitSlop` has no effect. An
 * invisible box around the control receives the touches.
 */
export const TouchArea = ({ around }: { around: ComponentProps<typeof Pressable>['hitSlop'] }) => {
  // On iOS and Android `hitSlop` does the work, so no extra element is drawn. The same goes for a
  // missing area or one of 0.
  if (deviceOS !== 'web' || !around) return null;
  // A number applies to all four sides. In an object, sides that are left out count as 0, so `{
  // top: 8 }` enlarges the area upwards only.
  const {
    top = 0,
    bottom = 0,
    left = 0,
    right = 0,
  } = typeof around === 'number' ? { top: around, bottom: around, left: around, right: around } : around;
  // Negative offsets move the edges outwards: an area of 10 gives `top: -10`, which starts the box
  // 10 units above the control. As a child of the `Pressable`, the box passes its presses on to
  // it.
  return <ToolkitView style={{ position: 'absolute', top: -top, bottom: -bottom, left: -left, right: -right }} />;
};

/**
 * Base of all buttons, which dims while it is pressed. Screen readers read out the button's texts. A button without
 * text needs an `aria-label`.
 */
export const Touchable = ({ style, testID, role = 'button', onPress, children, ...props }: TouchableProps) => (
  <Pressable
    role={role}
    testID={testID}
    onPress={onPress && (() => onPress())}
    style={({ pressed }) => [style, pressed && styles.pressed]}
    {...(role !== 'button' && onPress && !props.disabled && spaceKey(onPress))}
    {...props}
  >
    {props.hitSlop ? <TouchArea around={props.hitSlop} /> : null}
    {children}
  </Pressable>
);

/** Border of inputs and small buttons. */
export const inputBorder = { borderWidth: 1, borderColor: Colors.secondaryText, borderRadius: 5 } as const;

/**
 * The look shared by small buttons. `fixed` holds what each button starts from; `absolute` and
 * `alignSelf` can replace parts of it. The default radius "8px" goes through `toLength` and
 * becomes 8.
 */
export const wrapper = {
  fixed: {
    position: 'relative',
    alignSelf: 'auto',
    paddingVertical: step('xsmall'),
    paddingHorizontal: step('small'),
    alignItems: 'center',
    justifyContent: 'center',
  },
  defaults: { borderRadius: '8px', background: 'transparent' },
  rules: {
    absolute: (_: true) => ({ position: 'absolute' }),
    alignSelf: (alignSelf: 'flex-start' | 'center' | 'flex-end') => ({ alignSelf }),
    ...background.rules,
    // The side becomes the style key: "right" gives `right` with the medium step. With `absolute`
    // it is the distance from the parent's edge; otherwise it shifts the button away from its
    // normal place.
    side: (side: 'left' | 'right') => ({ [side]: step('medium') }),
    marginBottom: (name: 'xsmall' | 'small' | 'medium' | 'big' | 'large') => ({ marginBottom: step(name) }),
    width: (value: Length) => ({ width: toLength(value) }),
    ...borderColor.rules,
    borderRadius: (value: Length) => ({ borderRadius: toLength(value) }),
    // The cast changes the type only, as for the borders of boxes. Pass a number or a text in
    // "px".
    borderWidth: (value: Length) => ({ borderWidth: toLength(value) as number }),
    height: (value: Length) => ({ height: toLength(value) }),
  },
} satisfies Layer;

export const ButtonWrapper = styled(Touchable, wrapper);

/**
 * `textProps` goes to the text inside the button, while the remaining properties style the button
 * itself.
 */
type ButtonProps = ComponentProps<typeof ButtonWrapper> & {
  children?: ReactNode;
  secondary?: boolean;
  textProps?: ComponentProps<typeof Text>;
};

/**
 * The children are placed inside a `Text`, so they should be text rather than views. `textProps`
 * is spread last, so its `secondary` wins over the button's.
 */
export const Button = ({ children, secondary, textProps, ...props }: ButtonProps) => (
  <ButtonWrapper {...props}>
    <Text secondary={secondary} {...textProps}>
      {children}
    </Text>
  </ButtonWrapper>
);

/**
 * Its own look is written before `{...props}`, so a caller can replace each value, such as
 * `width="50%"` instead of "34%". The radius of 10 in turn replaces the default "8px" of the
 * wrapper.
 */
export const ButtonRadius = ({ children, textProps, ...props }: Omit<ButtonProps, 'secondary'>) => (
  <ButtonWrapper borderRadius={10} borderWidth="1px" borderColor="common.borderColor" width="34%" {...props}>
    <Text color="common.quietText" size="tiny" textTransform="uppercase" {...textProps}>
      {children}
    </Text>
  </ButtonWrapper>
);

/**
 * The border is transparent but still takes up 2 units on each side, inside the width of 200.
 */
export const LightButton = styled(Touchable, {
  fixed: {
    alignItems: 'center',
    backgroundColor: '#540084',
    borderRadius: 8,
    borderWidth: 2,
    borderColor: 'transparent',
    width: 200,
  },
  rules: {
    paddingY: (name: SpacingStep) => ({ paddingVertical: step(name) }),
    paddingX: (name: SpacingStep) => ({ paddingHorizontal: step(name) }),
    disabled: (_: true) => ({ opacity: 0.3 }),
  },
});

/**
 * `background` takes a literal colour only. `disabled` is shown by the border colour alone, so a
 * label that should look disabled needs its own style.
 */
export const borderButton = {
  fixed: {
    alignItems: 'center',
    paddingVertical: 12,
    paddingHorizontal: step('small'),
    borderRadius: 4,
    borderWidth: 3,
    borderColor: Colors.blueComplementary,
  },
  rules: {
    background: (backgroundColor: LiteralColor) => ({ backgroundColor }),
    disabled: (_: true) => ({ borderColor: Colors.lightestBackground }),
  },
} satisfies Layer;
export const BorderButton = styled(Touchable, borderButton);

export const FormButton = styled(Touchable, {
  fixed: {
    backgroundColor: Colors.lighterBackground,
    padding: 12,
    borderRadius: 4,
    boxShadow: '4px 4px 4px rgba(0, 0, 0, 0.25)',
  },
});

export const PasteButton = styled(Touchable, {
  fixed: { marginHorizontal: 5, padding: step('small'), ...inputBorder },
});

/**
 * `inputBorder` contributes the rounded corners. Its colour equals the background, so no separate
 * outline is visible.
 */
export const PlusButton = styled(Touchable, {
  fixed: {
    backgroundColor: Colors.secondaryText,
    ...inputBorder,
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
  },
});

export const CloseButton = styled(Touchable, { fixed: { ...inputBorder, marginRight: 15 } });
export const LoadButton = styled(Touchable, { fixed: { width: 32, height: 32, borderRadius: 10 } });
/**
 * Leaves space around a smaller button: a `LoadButton` of 32 inside the height of 50 has 9 units
 * above and 9 below.
 */
export const LoadButtonWrapper = styled(ToolkitView, {
  fixed: { width: 50, height: 50, alignSelf: 'center', justifyContent: 'center' },
});

/**
 * `Touchable` puts this after the caller's style, so during a press 0.6 replaces an opacity set
 * there instead of being multiplied with it.
 */
const styles = StyleSheet.create({ pressed: { opacity: 0.6 } });
