/** The browser's own texts in the language of the device. The app that embeds the browser can replace them. */
import { preferredLocales } from '@/platform/locales';
import { valueAt } from '@/utils/valueAt';
import { english } from './english';
import { portuguese } from './portuguese';

export type TermTree = { readonly [name: string]: string | null | readonly (string | null)[] | TermTree };

type Paths<Tree> = {
  [Name in keyof Tree & string]: Tree[Name] extends string
    ? Name
    : Tree[Name] extends readonly unknown[]
      ? `${Name}[${number}]`
      : `${Name}.${Paths<Tree[Name]>}`;
}[keyof Tree & string];

/** The path of a text. The CMS names the categories, so any key is allowed for them. */
export type TermPath = Paths<typeof english> | `categoriesTranslate.${string}`;

const CATALOGUES: Partial<Record<string, TermTree>> = { pt_BR: portuguese, pt_US: portuguese };

function merge(tree: TermTree, over: TermTree): TermTree {
  const merged = { ...tree };
  for (const [name, value] of Object.entries(over)) {
    const below = tree[name];
    const isSection = value && typeof value === 'object' && !Array.isArray(value);
    merged[name] = isSection && below ? merge(below as TermTree, value as TermTree) : value;
  }
  return merged;
}

/** Returns the texts in the language of the device. A text or language that isn't available is replaced by English. */
export function getTermsByLocation(): TermTree {
  const [locale = ''] = preferredLocales();
  return merge(english, CATALOGUES[locale.replace('-', '_')] ?? {});
}

/**
 * Returns the text at a path such as "debugMode[0]". An empty text counts as found; `fallback` is only used if the path
 * doesn't exist.
 */
export function findTerm(terms: TermTree, path: TermPath, fallback = ''): string {
  const found = valueAt(terms, path.replace(/\[(\d+)\]/, '.$1'));
  return found === undefined ? fallback : ((found as string | null) ?? '');
}
