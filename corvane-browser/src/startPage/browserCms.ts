/**
 * Fetches the browser's content from the CMS: switches, categories of sites, and suggestions for the URL field.
 * Nothing is cached.
 */
import { filter } from '@prismicio/client';
import { CmsClient } from '@/services/cms/CmsClient';
import type { CmsAnswer } from '@/services/cms/documents';
import type { SitePicture } from './sitePicture';

export interface BrowserRemoteConfig {
  isAutocompleteActive: boolean;
  isCategoriesIosActive: boolean;
  isCategoriesAndroidActive: boolean;
  /** The newest versions of the wallet that show the categories. Later versions hide them. */
  maxVersionCategoriesActiveIos: string;
  maxVersionCategoriesActiveAndroid: string;
}

export interface BrowserSuggestion {
  title: string;
  url: string;
  images: readonly SitePicture[];
}

export interface CategorySite extends BrowserSuggestion {
  description: string;
  /** The key under which the votes for the site are counted. */
  websiteId: string;
}

export interface BrowserCategory {
  id?: string;
  position?: number;
  enable?: boolean;
  /** Whether users can vote for the sites of the category. */
  vote?: boolean;
  title: string;
  /** Keys of the translated title and description in the browser's texts. */
  titleTranslation?: string;
  descriptionTranslation?: string;
  description: string;
  icon: SitePicture;
  websites: readonly CategorySite[];
}

type Fields = Readonly<Record<string, unknown>>;

const text = (field: unknown, missing = ''): string => (field as { text?: string }[] | undefined)?.[0]?.text ?? missing;
const picture = (field: unknown): string => (field as { url?: string } | undefined)?.url ?? '';
const group = (field: unknown) => (field ?? []) as readonly Fields[];

const readSite = (site: Fields): CategorySite => ({
  title: text(site.website_title),
  description: text(site.website_description),
  url: text(site.url),
  images: [picture(site.thumb)],
  websiteId: text(site.website_id),
});

const readCategory = (id: string | undefined, data: Fields): BrowserCategory => ({
  id,
  position: data.position as number | undefined,
  enable: data.enable as boolean | undefined,
  vote: data.vote as boolean | undefined,
  title: text(data.title),
  titleTranslation: text(data.title_translation),
  description: text(data.description),
  descriptionTranslation: text(data.description_translation),
  icon: picture(data.icon),
  websites: group(data.websites).map(readSite),
});

const client = CmsClient.prismicClient;

async function query(path: string, value: string | boolean, ordering?: string) {
  const orderings = ordering ? [{ field: ordering }] : undefined;
  const answer: CmsAnswer = await client.get({ filters: [filter.at(path, value)], orderings });
  return answer.results as (CmsAnswer['results'][number] & { id?: string })[];
}

/**
 * Runs a request to the CMS. If it fails, logs a warning for developers and returns `missing`, because the browser also
 * works without this content.
 */
async function orElse<Answer>(event: string, missing: Answer, ask: () => Promise<Answer>): Promise<Answer> {
  try {
    return await ask();
  } catch (error) {
    console.warn(event, error);
    return missing;
  }
}

export const browserCms = {
  endpoint: CmsClient.endpoint,
  client,

  fetchRemoteConfig: () =>
    orElse<BrowserRemoteConfig | undefined>('broswer_fetch_remote_config', undefined, async () => {
      const [document] = await query('document.type', 'remote_config');
      const { data = {} } = document ?? {};
      return {
        isAutocompleteActive: data.is_browser_autocomplete_active === true,
        isCategoriesIosActive: data.is_categories_ios_active === true,
        isCategoriesAndroidActive: data.is_categories_android_active === true,
        maxVersionCategoriesActiveIos: text(data.max_version_categories_active_ios, '0.0.0'),
        maxVersionCategoriesActiveAndroid: text(data.max_version_categories_active_android, '0.0.0'),
      };
    }),

  fetchBrowserCategories: () =>
    orElse<BrowserCategory[]>('broswer_fetch_browser_categories', [], async () => {
      const found = await query('my.browser_categories.enable', true, 'my.browser_categories.position');
      return found.map(({ id, data = {} }) => readCategory(id, data));
    }),

  fetchBrowserSuggestions: () =>
    orElse<BrowserSuggestion[]>('broswer_fetch_browser_suggestions', [], async () => {
      const [document] = await query('my.browser_suggestions.suggestions.enable', true);
      const suggestions = document?.data?.suggestions as readonly Fields[];
      return suggestions.flatMap(({ website_title, url, thumb, enable }) =>
        enable === true ? { title: text(website_title), url: text(url), images: [picture(thumb)] } : [],
      );
    }),
};
