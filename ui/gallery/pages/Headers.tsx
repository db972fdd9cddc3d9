/*
 * Shows the current and the legacy navigation header in their variants. The first header is the
 * interactive one: its search button toggles a flag, and text typed into it comes back through
 * onSearch to become the preview shown under it. The others have fixed props and handlers without
 * effect.
 */
import { useState } from 'react';
import { IconButton, LegacyNavigationHeader, NavigationHeader } from '../../header';
import { Container } from '../../legacyKit';
import { Sample } from '../Sample';

const nothing = () => {};

export function Headers() {
  const [isSearching, setSearching] = useState(false);
  // Starts as a suggestion and is replaced when the header reports a search: the text tron gives
  // Results for “tron”. Nothing is looked up; the sentence itself is the result.
  const [found, setFound] = useState('Suggestions for you');
  return (
    <>
      <Sample name="NavigationHeader: search" wide>
        <NavigationHeader
          title="VOTES"
          onBack={nothing}
          isSearching={isSearching}
          onSearchPressed={() => setSearching(!isSearching)}
          onSearch={(text) => setFound(`Results for “${text}”`)}
          searchPreview={found}
        />
      </Sample>
      <Sample name="With a component at the right" wide>
        <NavigationHeader
          title="Address book"
          rightComponent={<IconButton aria-label="Add" name="add" size={21} color="common.icon" padding={10} />}
          onClose={nothing}
        />
      </Sample>
      <Sample name="A long title, in capitals" wide>
        <NavigationHeader title="Freeze for bandwidth and energy" titleSize="medium" uppercaseTitle onBack={nothing} />
      </Sample>
      <Sample name="LegacyNavigationHeader" wide>
        <LegacyNavigationHeader title="Tokens" onBack={nothing} />
      </Sample>
      <Sample name="LegacyNavigationHeader: search" wide>
        <Container>
          <LegacyNavigationHeader isSearching searchPreview="12 results" onSearch={nothing} />
        </Container>
      </Sample>
    </>
  );
}
