import type { ReactNode } from 'react';
import { Row } from '../kit';
import type { FontSizeStep } from '../tokens';
import { HeaderStyleContext, legacyStyle } from './headerStyle';
import { BackOrCloseButton, HeaderWrapper, SearchButton, Title } from './parts';
import { SearchHeader } from './SearchHeader';

interface Props {
  title?: string;
  titleSize?: FontSizeStep;
  /** Shows the whole title in capital letters. By default, only the first letter is a capital. */
  uppercaseTitle?: boolean;
  /** Shown instead of the title. */
  titleComponent?: ReactNode;
  leftComponent?: ReactNode;
  /** Shown between the search button and the back or close button. */
  rightComponent?: ReactNode;
  onBack?: () => void;
  onLongBackPress?: () => void;
  /** Shows a close button instead of the back button. */
  onClose?: () => void;
  /** Called with the text that the user searches for. The search button is shown only if this is set. */
  onSearch?: (text: string) => void;
  /**
   * Called when the search button, or the close button of the search field, is pressed. The caller should toggle
   * `isSearching`.
   */
  onSearchPressed?: () => void;
  isSearching?: boolean;
  searchPreview?: string;
  onSearchSubmitEditing?: () => void;
  height?: number;
  /** Right margin of the search field. */
  marginRight?: number;
  /** Test id of the title. */
  testID?: string;
}

const doNothing = () => {};

/** The header at the top of every screen. While `isSearching` is true, a search field replaces it. */
export function NavigationHeader({
  title = '',
  titleSize,
  uppercaseTitle,
  titleComponent,
  leftComponent,
  rightComponent,
  onBack,
  onLongBackPress,
  onClose,
  onSearch,
  onSearchPressed = doNothing,
  isSearching = false,
  searchPreview,
  onSearchSubmitEditing,
  height,
  marginRight,
  testID,
}: Props) {
  if (isSearching) {
    return (
      <SearchHeader
        onClose={onSearchPressed}
        isSearching
        searchPreview={searchPreview}
        onSearch={onSearch ?? doNothing}
        onSearchSubmitEditing={onSearchSubmitEditing}
        marginRight={marginRight}
        testID="navigation-header-modal"
      />
    );
  }
  return (
    <HeaderWrapper height={height}>
      <Row flex={1} align="center">
        {leftComponent}
        {titleComponent ?? <Title title={title} size={titleSize} uppercase={uppercaseTitle} testID={testID} />}
      </Row>
      <Row align="center" marginLeft={rightComponent ? 12 : undefined}>
        {onSearch && <SearchButton onPress={onSearchPressed} testID="navigation-header-search-button" />}
        {rightComponent}
        {(onClose || onBack) && (
          <BackOrCloseButton
            onClose={onClose}
            onBack={onBack}
            onLongBackPress={onLongBackPress}
            testCloseBtn="navigation-header-close-button"
            testBackBtn="navigation-header-back-button"
          />
        )}
      </Row>
    </HeaderWrapper>
  );
}

/** `NavigationHeader` in the colours of the legacy kit. */
export const LegacyNavigationHeader = (props: Props) => (
  <HeaderStyleContext value={legacyStyle}>
    <NavigationHeader {...props} />
  </HeaderStyleContext>
);
