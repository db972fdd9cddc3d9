import { View } from '../kit';
import { SearchInput, type SearchInputProps } from './SearchInput';
import { Header, SearchPreview } from './styles';

export interface SearchHeaderProps extends Omit<SearchInputProps, 'delay'> {
  isSearching?: boolean;
  searchPreview?: string;
  marginRight?: number;
}

/** A search field in the place of a header, with a line of preview under it. */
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
