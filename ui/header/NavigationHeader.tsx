import type { ReactNode } from 'react';
import { Row } from '../kit';
import type { FontSizeStep } from '../tokens';
import { HeaderLook, legacyLook } from './look';
import { BackOrCloseButton, HeaderWrapper, SearchButton, Title } from './parts';
import { SearchHeader } from './SearchHeader';

interface Props {
  title?: string;
  titleSize?: FontSizeStep;
  /** All in capitals, instead of the first letter only. */
  uppercaseTitle?: boolean;
  /** In the place of the title. */
  titleComponent?: ReactNode;
  leftComponent?: ReactNode;
  /** Between the search button and the back or close button. */
  rightComponent?: ReactNode;
  onBack?: () => void;
  onLongBackPress?: () => void;
  /** Shows a close button instead of the back button. */
  onClose?: () => void;
  /** Receives what the user searches; shows the search button. */
  onSearch?: (text: string) => void;
  /** The search button, or the close button of search mode, was pressed: change `isSearching`. */
  onSearchPressed?: () => void;
  isSearching?: boolean;
  searchPreview?: string;
  onSearchSubmitEditing?: () => void;
  height?: number;
  /** In search mode. */
  marginRight?: number;
  /** Of the title. */
  testID?: string;
}

const doNothing = () => {};

/** At the top of every screen. The screen decides when it searches, and where back and close lead. */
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

/** The same in the colours of the legacy kit. */
export const LegacyNavigationHeader = (props: Props) => (
  <HeaderLook value={legacyLook}>
    <NavigationHeader {...props} />
  </HeaderLook>
);
