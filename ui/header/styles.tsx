/** The boxes and inputs that headers are built from. */
import type { ComponentProps, ReactNode } from 'react';
import { StyleSheet, TextInput, type TextInputProps, View as ToolkitView } from 'react-native';
import { CVIcon, Gradient, Row, Text, Touchable, View } from '../kit';
import { styled } from '../kit/styled';
import type { Color, LiteralColor } from '../theme';
import { Spacing } from '../tokens';
import { useHeaderStyle } from './headerStyle';

/** Height of `Header`, which holds the search field. */
export const HEADER_HEIGHT = 64;

interface HeaderProps {
  children: ReactNode;
  /** Draws a line below the header. */
  border?: boolean;
  position?: 'absolute' | 'relative';
  /**
   * Replaces only the top part of the padding. The height stays at `HEADER_HEIGHT`, so a larger
   * value leaves less room for the children.
   */
  paddingTop?: number;
}

/**
 * The line is drawn inside the fixed height, so switching `border` on doesn't move what is below
 * the header.
 */
export const Header = ({ children, border, position, paddingTop = Spacing.medium }: HeaderProps) => {
  const borderColor = useHeaderStyle().border;
  return (
    <ToolkitView style={[styles.header, { position, paddingTop }, border && { borderBottomWidth: 1, borderColor }]}>
      {children}
    </ToolkitView>
  );
};

export const SearchBarWrapper = ({ children }: { children: ReactNode }) => (
  <Row flex={1} align="center">
    {children}
  </Row>
);

/**
 * The selection colours come before the spread and can be overridden by props. `style` comes after
 * it, so the font and the text colour stay the same for every caller.
 */
export const SearchBar = (props: TextInputProps) => {
  // The current style sets no `selection`, which leaves the cursor and the selection in the
  // platform's default colours.
  const { typedText, selection } = useHeaderStyle();
  return (
    <TextInput
      selectionColor={selection}
      cursorColor={selection}
      {...props}
      style={[styles.searchBar, { color: typedText }]}
    />
  );
};

/** The line below a search field, such as a suggestion or the number of results. */
export const SearchPreview = ({ preview = 'Put some preview title of the list here' }: { preview?: string }) => {
  const headerStyle = useHeaderStyle();
  return (
    <Gradient colors={headerStyle.previewGradient} start={{ x: 0, y: 0.4 }} end={{ x: 0, y: 1 }} style={styles.preview}>
      <View
        width="100%"
        marginLeft={8}
        justify="center"
        background={headerStyle.previewBackground}
        style={styles.previewBox}
      >
        <Text size="xsmall" letterSpacing={0.8} color={headerStyle.previewText}>
          {preview}
        </Text>
      </View>
    </Gradient>
  );
};

/**
 * A plain box whose `background` takes a literal colour, not a palette path. It is separate from
 * the `HeaderWrapper` in `parts`, which lays out the row of `NavigationHeader`.
 */
export const HeaderWrapper = styled(ToolkitView, {
  rules: { background: (backgroundColor: LiteralColor) => ({ backgroundColor }) },
});

/**
 * The caller's style comes last, so it can change the box of 44 by 44 points.
 */
export const ButtonHeader = (props: ComponentProps<typeof Touchable>) => (
  <Touchable {...props} style={[styles.button, props.style]} />
);

/** Puts a coloured dot on its children while `value` is neither empty nor 0. */
export const Badge = ({
  value,
  bgColor = 'green',
  children,
}: {
  /**
   * Checked for truthiness: 0, `''` and null hide the dot, but the string '0' shows it. The check
   * returns null rather than the value, because React Native can't render a bare 0 outside a text.
   */
  value?: unknown;
  bgColor?: LiteralColor;
  children: ReactNode;
}) => (
  <ToolkitView style={{ minWidth: 30 }}>
    {children}
    {value ? <ToolkitView style={[styles.dot, { backgroundColor: bgColor }]} /> : null}
  </ToolkitView>
);

/** @public */
export const FloatingTouchable = ({ zIndex = 1, ...props }: ComponentProps<typeof Touchable> & { zIndex?: number }) => (
  <Touchable {...props} style={[styles.floating, { zIndex }]} />
);

interface FloatingIconButtonProps extends ComponentProps<typeof FloatingTouchable> {
  iconName: ComponentProps<typeof CVIcon>['name'];
  iconSize?: number;
  iconColor?: Color;
}

/**
 * Props other than those of the icon go to `FloatingTouchable`, including `zIndex`, which is 1 by
 * default.
 */
export const FloatingIconButton = ({
  iconName,
  iconSize = 36,
  iconColor = 'white',
  ...props
}: FloatingIconButtonProps) => (
  <FloatingTouchable {...props}>
    <CVIcon name={iconName} size={iconSize} color={iconColor} />
  </FloatingTouchable>
);

/**
 * The components above read these styles only when they render, after the module has loaded, so
 * the order is fine. `HEADER_HEIGHT`, however, is read right here and must be defined earlier. The
 * -40% of `floating` refers to the parent's width: in a parent 100 points wide, the button starts
 * 40 points left of it.
 */
const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    height: HEADER_HEIGHT,
    padding: Spacing.medium,
  },
  searchBar: {
    flexGrow: 1,
    width: '100%',
    flexShrink: 1,
    padding: 8,
    fontFamily: 'Rubik-Medium',
    fontSize: 12,
    lineHeight: 18,
  },
  preview: { width: '100%', alignItems: 'center', marginBottom: 8 },
  previewBox: { paddingLeft: 16, paddingVertical: 10 },
  button: { width: 44, height: 44, paddingHorizontal: 5, alignItems: 'center', justifyContent: 'center' },
  dot: { position: 'absolute', top: 2, right: 10, width: 10, height: 10, borderRadius: 5 },
  floating: { position: 'absolute', left: '-40%', top: 5, padding: 8, backgroundColor: 'transparent' },
});
