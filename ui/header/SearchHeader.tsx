import { View } from '../kit';
import { SearchInput, type SearchInputProps } from './SearchInput';
import { Header, SearchPreview } from './styles';

export interface SearchHeaderProps extends Omit<SearchInputProps, 'delay'> {
  isSearching?: boolean;
  searchPreview?: string;
  marginRight?: number;
}

/** A search field that takes the place of the header. While searching, a preview line is shown below it. */
export function SearchHeader({ isSearching, searchPreview, marginRight, ...input }: SearchHeaderProps) {
  const hasPreview = Boolean(isSearching && searchPreview);
  return (
    <View marginRight={marginRight}>
      <Header border={hasPreview}>
        <SearchInput {...input} />
      </Header>
      {hasPreview && <SearchPreview preview={searchPreview} />}
    </View>
  );
}
