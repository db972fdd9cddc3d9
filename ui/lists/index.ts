export { ChipSelector, ChipSelectorItem } from './ChipSelector';
export { formatDate, getDaysTo, postFormat } from './dates';
export { adjustsFontSizeToFit } from './fontFit';
export { LoadMoreButton } from './LoadMoreButton';
export { StarRating } from './StarRating';
export { TokenItem, TokenItemWrap } from './TokenItem';
export {
  BalanceAndPrice,
  BalanceAndRate,
  BalanceAndVariation,
  HideBalance,
  PercentageRate,
  PriceAndVariation,
  PriceChange,
} from './tokenValues';
export { VisibilityFlatList } from './VisibilityFlatList';
