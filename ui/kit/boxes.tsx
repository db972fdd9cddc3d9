/** Boxes, spacers and the root elements of screens. */
import type { ComponentProps } from 'react';
import { StyleSheet, View as ToolkitView, type ViewStyle } from 'react-native';
import { SafeAreaView as ToolkitSafeAreaView } from 'react-native-safe-area-context';
import { Picture, type PictureProps } from '@/platform/Picture';
import type { LiteralColor, Theme } from '../theme';
import { theme as modes, type SpacingStep } from '../tokens';
import { background, borderColor } from './colors';
import { type Length, step, toLength } from './lengths';
import { type Layer, styled } from './styled';

type Align = 'stretch' | 'center' | 'flex-start' | 'flex-end' | 'baseline';
type Justify = NonNullable<ViewStyle['justifyContent']>;
type Position = 'absolute' | 'relative';
type Wrap = NonNullable<ViewStyle['flexWrap']>;

/**
 * Uses the colour exactly as given, unlike `background` from ./colors, which looks up a palette
 * path such as "common.background" in the theme. Layers that spread this rule therefore declare a
 * literal colour, such as "white".
 */
const literalBackground = { background: (backgroundColor: LiteralColor) => ({ backgroundColor }) };

/**
 * Layout properties of all boxes. Paddings on single sides take the name of a spacing step, such as "small"; `padding`
 * and all margins take numbers.
 */
export const box = {
  defaults: { align: 'stretch', justify: 'flex-start' },
  rules: {
    // `align` acts across the direction of layout and `justify` along it, so the two swap axes
    // when `vertical` or the `row` layer turns the children into a row.
    align: (alignItems: Align) => ({ alignItems }),
    justify: (justifyContent: Justify) => ({ justifyContent }),
    flex: (flex: number) => ({ flex }),
    // A "40px" becomes the number 40, while "50%" stays a text and is measured against the parent.
    height: (value: Length) => ({ height: toLength(value) }),
    width: (value: Length) => ({ width: toLength(value) }),
    ...background.rules,
    // The cast only satisfies the type of border widths, which has no percentages; it converts
    // nothing. "1px" arrives as 1 because `toLength` has already parsed it.
    borderRightWidth: (value: Length) => ({ borderRightWidth: toLength(value) as number }),
    borderTopWidth: (borderTopWidth: number) => ({ borderTopWidth }),
    borderBottomWidth: (borderBottomWidth: number) => ({ borderBottomWidth }),
    borderWidth: (value: Length) => ({ borderWidth: toLength(value) as number }),
    ...borderColor.rules,
    borderRadius: (borderRadius: number) => ({ borderRadius }),
    // A number 0 adds no style, but the step "none" does: the tests expect `paddingLeft="none"` to
    // give a padding of 0. Use the step to cancel a wider padding.
    paddingTop: (name: SpacingStep) => ({ paddingTop: step(name) }),
    paddingY: (name: SpacingStep) => ({ paddingVertical: step(name) }),
    paddingX: (name: SpacingStep) => ({ paddingHorizontal: step(name) }),
    // Stands after `paddingTop` and before `paddingLeft`. The tests pass the three in this same
    // order, as "big", 3 and "none", and expect 3 at the top and 0 at the left. Run them after
    // moving an entry.
    padding: (padding: number) => ({ padding }),
    paddingRight: (name: SpacingStep) => ({ paddingRight: step(name) }),
    paddingLeft: (name: SpacingStep) => ({ paddingLeft: step(name) }),
    paddingBottom: (name: SpacingStep) => ({ paddingBottom: step(name) }),
    margin: (margin: number) => ({ margin }),
    marginY: (marginVertical: number) => ({ marginVertical }),
    marginX: (marginHorizontal: number) => ({ marginHorizontal }),
    marginTop: (marginTop: number) => ({ marginTop }),
    marginBottom: (marginBottom: number) => ({ marginBottom }),
    marginRight: (marginRight: number) => ({ marginRight }),
    marginLeft: (marginLeft: number) => ({ marginLeft }),
    // Writes the same style key as `marginLeft`, so an element should use one or the other. A
    // value of 5 gives "5%".
    marginLeftPercent: (percent: number) => ({ marginLeft: `${percent}%` }),
    position: (position: Position) => ({ position }),
    // `top={0}` adds no declaration, as the tests check, so it can't override an offset that was
    // set earlier.
    top: (value: Length) => ({ top: toLength(value) }),
    bottom: (value: Length) => ({ bottom: toLength(value) }),
    right: (value: Length) => ({ right: toLength(value) }),
    left: (value: Length) => ({ left: toLength(value) }),
    /** Lays the children out in a row, despite its name. */
    vertical: (_: true) => ({ flexDirection: 'row' }),
    // An opacity of 0 counts as not given and leaves the box fully visible. To hide a box, don't
    // render it, or pass the opacity through `style`.
    opacity: (opacity: number) => ({ opacity }),
    flexWrap: (flexWrap: Wrap) => ({ flexWrap }),
  },
} satisfies Layer;

export const View = styled(ToolkitView, box);

/**
 * Exported because inputs.tsx combines it with `box` as well. It holds only what differs from
 * `box`: the direction, and rules under other names for some of the same style keys.
 */
export const row = {
  fixed: { flexDirection: 'row' },
  rules: {
    ...literalBackground,
    position: (position: Position) => ({ position }),
    wrap: (flexWrap: Wrap) => ({ flexWrap }),
    marginRight: (marginRight: number) => ({ marginRight }),
    marginBottom: (marginBottom: number) => ({ marginBottom }),
    marginLeft: (marginLeft: number) => ({ marginLeft }),
    // Shares its style key with `justify` from `box`. The tests expect "flex-end" when
    // `justify="center"` is followed by `justifyContent="flex-end"`.
    justifyContent: (justifyContent: Justify) => ({ justifyContent }),
    // A length, such as "10px" or 10, whereas `paddingVertical` in the `content` layer below takes
    // the name of a spacing step.
    paddingVertical: (value: Length) => ({ paddingVertical: toLength(value) }),
  },
} satisfies Layer;

export const Row = styled(ToolkitView, box, row);
export const Column = styled(ToolkitView, box, { fixed: { flexDirection: 'column' } });

/**
 * `fixed` is a function here because the colour depends on the theme; a plain object would be
 * evaluated once, when the module loads. `flex: 1` makes the element fill the space that its
 * parent leaves.
 */
const page = {
  fixed: (theme: Theme) => ({ flex: 1, backgroundColor: theme.getColor('common.background') }),
  rules: literalBackground,
} satisfies Layer;

export const Container = styled(ToolkitView, box, page);
/** Keeps its children clear of the notch and the system's bars. */
export const SafeAreaView = styled(ToolkitSafeAreaView, page);

/**
 * Padding for the body of a screen. `paddingSize` covers all sides and applies by default, and the
 * other padding rules adjust single sides or axes. All of them take step names, so a number is not
 * accepted here.
 */
const content = {
  defaults: { paddingSize: 'large' },
  rules: {
    paddingSize: (name: SpacingStep) => ({ padding: step(name) }),
    paddingVertical: (name: SpacingStep) => ({ paddingVertical: step(name) }),
    paddingHorizontal: (name: SpacingStep) => ({ paddingHorizontal: step(name) }),
    flex: (flex: number) => ({ flex }),
    ...literalBackground,
    paddingTop: (name: SpacingStep) => ({ paddingTop: step(name) }),
    paddingBottom: (name: SpacingStep) => ({ paddingBottom: step(name) }),
    position: (position: Position) => ({ position }),
  },
} satisfies Layer;

export const Content = styled(ToolkitView, box, content);
/**
 * Gives a picture the layout properties of a box, so its size can be set with `width` and `height`
 * instead of `style`.
 */
export const Img = styled(Picture, box);

/**
 * Only these two picture properties are offered; everything else goes to the surrounding view.
 */
type PictureBehindProps = ComponentProps<typeof ToolkitView> & Pick<PictureProps, 'source' | 'contentFit'>;
/**
 * The picture comes first so that the children are painted over it. `absoluteFill` takes it out of
 * the layout, so the children and the view's own style decide the size and the picture stretches
 * to match. The style computed by `styled` arrives in `view` and so lands on the outer element,
 * not on the picture.
 */
const PictureBehind = ({ source, contentFit, children, ...view }: PictureBehindProps) => (
  <ToolkitView {...view}>
    <Picture source={source} contentFit={contentFit} style={StyleSheet.absoluteFill} />
    {children}
  </ToolkitView>
);
export const ContentWithBackground = styled(PictureBehind, box, content);

/**
 * Sets a width only, so it separates elements that stand side by side in a row. `VerticalSpacer`
 * does the same with a height in a column. Each accepts its own subset of the spacing steps:
 * "tiny" exists only here and "average" only there.
 */
export const HorizontalSpacer = styled(ToolkitView, {
  defaults: { size: 'small' },
  rules: {
    size: (name: 'tiny' | 'xsmall' | 'small' | 'medium' | 'big' | 'large') => ({ width: step(name) }),
  },
});
export const VerticalSpacer = styled(ToolkitView, {
  defaults: { size: 'small' },
  rules: {
    size: (name: 'xsmall' | 'small' | 'average' | 'medium' | 'big' | 'large') => ({ height: step(name) }),
  },
});

/**
 * The background is computed from the theme that is passed in, so it follows a change of theme.
 * `transparent` replaces that colour but keeps the height of 12, so the content below does not
 * move.
 */
export const StatusBar = styled(ToolkitView, {
  fixed: (theme: Theme) => ({ height: 12, backgroundColor: modes.background({ theme }) }),
  rules: { transparent: (_: true) => ({ backgroundColor: 'transparent' }) },
});

export const TitleWrapper = styled(ToolkitView, {
  defaults: { justify: 'center', align: 'flex-start' },
  rules: {
    justify: (justifyContent: Justify) => ({ justifyContent }),
    align: (alignItems: Align) => ({ alignItems }),
  },
});
