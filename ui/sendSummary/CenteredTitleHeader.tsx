/*
 * Draws a screen header that shows either a title between two buttons or, while searching, a
 * search field in their place. The caller holds the search state: the search button and the close
 * button of the field both report to `onSearchPressed`, and the header changes once `isSearching`
 * does. Props that the header does not use itself travel in `sides` to `LeftButton` and
 * `RightButton`, which pick their content by what is set.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View as ToolkitView, type ViewStyle } from 'react-native';
import { t } from '@/i18n/translator';
import { IconButton, SearchInput } from '../header';
import { Header, HeaderWrapper, SearchPreview } from '../header/styles';
import { CVIcon, Text, Touchable } from '../kit';
import { type LiteralColor, useTheme } from '../theme';
import { theme as modes } from '../tokens';

export interface CenteredTitleHeaderProps {
  title: string;
  onBack?: () => void;
  onLongBackPress?: () => void;
  /** Shown instead of the back arrow. */
  leftButton?: ReactNode;
  onClose?: () => void;
  onSearch?: (text: string) => void;
  /**
   * Called when the search button, or the close button of the search field, is pressed. The caller should toggle
   * `isSearching`.
   */
  onSearchPressed?: () => void;
  onSearchSubmitEditing?: () => void;
  /** Shown only if neither `onClose` nor `onSearch` is set. */
  rightButton?: ReactNode;
  isSearching?: boolean;
  searchPreview?: string;
  background?: LiteralColor;
}

export function CenteredTitleHeader({
  title,
  isSearching = false,
  searchPreview,
  background,
  onSearch,
  onSearchPressed,
  onSearchSubmitEditing,
  ...sides
}: CenteredTitleHeaderProps) {
  const theme = useTheme();
  // A preview text that remains after the search has ended shows neither the preview nor the
  // border. `Boolean` also keeps an empty string from being rendered by `hasPreview &&` below,
  // outside a text.
  const hasPreview = isSearching && Boolean(searchPreview);
  return (
    <HeaderWrapper background={background}>
      <Header border={hasPreview}>
        {isSearching ? (
          <SearchInput
            onSearch={(text) => onSearch?.(text)}
            onSearchSubmitEditing={onSearchSubmitEditing}
            onClose={onSearchPressed}
          />
        ) : (
          <>
            <Side style={styles.left}>
              <LeftButton {...sides} />
            </Side>
            <Text
              numberOfLines={1}
              allowFontScaling={false}
              size="average"
              lineHeight={36}
              color={modes.primaryText({ theme })}
              textTransform="uppercase"
              style={styles.title}
            >
              {title}
            </Text>
            <Side style={styles.right}>
              <RightButton {...sides} onSearch={onSearch} onSearchPressed={onSearchPressed} />
            </Side>
          </>
        )}
      </Header>
      {hasPreview && <SearchPreview preview={searchPreview} />}
    </HeaderWrapper>
  );
}

/**
 * Lies over the header at its full height instead of taking part in the row, so a wide, narrow or
 * absent button does not move the title.
 */
const Side = ({ style, children }: { style: StyleProp<ViewStyle>; children: ReactNode }) => (
  <ToolkitView style={[styles.side, style]}>{children}</ToolkitView>
);

type SideProps = Omit<CenteredTitleHeaderProps, 'title'>;

/**
 * A `leftButton` wins over `onBack`, and then neither `onBack` nor `onLongBackPress` is attached
 * to anything. `onLongBackPress` alone shows no arrow. With nothing set, the side stays empty.
 */
const LeftButton = ({ onBack, onLongBackPress, leftButton }: SideProps) =>
  onBack && !leftButton ? (
    <Touchable
      aria-label={t('review.reason.back')}
      testID="HeaderBack"
      onPress={onBack}
      onLongPress={onLongBackPress}
      style={{ padding: 12 }}
    >
      <CVIcon name="arrow-left" size={20} />
    </Touchable>
  ) : (
    leftButton
  );

/**
 * The order of the checks is the order of precedence: a header with both `onClose` and `onSearch`
 * shows only the close button.
 */
function RightButton({ onClose, onSearch, onSearchPressed, rightButton }: SideProps) {
  if (onClose)
    return (
      <IconButton
        name="close"
        size={13}
        color="common.icon"
        aria-label={t('review.submitReview.closeButton')}
        onPress={onClose}
      />
    );
  // Here `onSearch` only decides that the button exists. The press goes to `onSearchPressed`, and
  // `onSearch` gets the text later from the search field.
  if (onSearch)
    return (
      <IconButton
        aria-label={t('buttons.search')}
        name="search"
        size={20}
        color="common.icon"
        padding={10}
        onPress={onSearchPressed}
      />
    );
  return rightButton;
}

/**
 * Offset and margin add up, so the left button starts 15 from the edge and the right one ends 20
 * from it. The width limit of the title keeps long titles, cut to one line, from running on under
 * the buttons.
 */
const styles = StyleSheet.create({
  side: { position: 'absolute', top: 0, bottom: 0, justifyContent: 'center' },
  left: { left: 10, margin: 5 },
  right: { right: 10, margin: 10 },
  title: { maxWidth: 260 },
});
