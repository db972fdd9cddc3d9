/** The cards of the start page: two built in, and the categories of the CMS. */
import favoritesPicture from '../assets/favorites.svg';
import historyPicture from '../assets/history.svg';
import { CARD_TYPES } from '../base/constants';
import { findTerm, type TermTree } from '../base/terms';
import { Bookmarks } from '../stores/bookmarks';
import type { BrowserCategory } from './browserCms';

type ListType = typeof CARD_TYPES.history | typeof CARD_TYPES.bookmark;

export interface Card extends Omit<BrowserCategory, 'titleTranslation' | 'descriptionTranslation'> {
  /** The list that a built-in card opens. Undefined for categories of the CMS. */
  type?: ListType;
  /**
   * A text, or a function that returns the text. The function is called each time the card is rendered, so that the
   * text is up to date.
   */
  subtitle?: string | (() => string);
}

/** @public */
export function getFavoritesLength(terms: TermTree): string {
  const { length } = Bookmarks.all;
  const noun =
    length === 1
      ? findTerm(terms, 'categoriesTranslate.favorite', 'Favorite')
      : findTerm(terms, 'categoriesTranslate.favorites', 'Favorites');
  return `${length} ${noun}`;
}

export const getDefaultCategories = (terms: TermTree): Card[] => [
  {
    type: CARD_TYPES.history,
    title: findTerm(terms, 'categoriesTranslate.card_history', 'History'),
    subtitle: '',
    description: '',
    icon: historyPicture,
    websites: [],
  },
  {
    type: CARD_TYPES.bookmark,
    title: findTerm(terms, 'categoriesTranslate.card_favorites', 'Favorites'),
    subtitle: () => getFavoritesLength(terms),
    description: '',
    icon: favoritesPicture,
    websites: [],
  },
];

/** Translates the titles and descriptions of categories. Without a translation, the texts of the CMS are kept. */
export const getCategoriesTranslations = (categories: readonly BrowserCategory[], terms: TermTree): Card[] =>
  categories.map(({ titleTranslation, descriptionTranslation, ...category }) => ({
    ...category,
    title: findTerm(terms, `categoriesTranslate.${titleTranslation}`, category.title),
    description: findTerm(terms, `categoriesTranslate.${descriptionTranslation}`, category.description),
  }));
