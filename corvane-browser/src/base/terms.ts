/** The browser's own texts, by the language of the device. A host lays its translations over them. */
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

/** Categories are named by the CMS. */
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

/** The device's language, where there is a catalogue for it; English otherwise, and for what a catalogue lacks. */
export function getTermsByLocation(): TermTree {
  const [locale = ''] = preferredLocales();
  return merge(english, CATALOGUES[locale.replace('-', '_')] ?? {});
}

/** A text that stands there wins over the fallback even when it is empty. Lists are read by position: "debugMode[0]". */
export function findTerm(terms: TermTree, path: TermPath, fallback = ''): string {
  const found = valueAt(terms, path.replace(/\[(\d+)\]/, '.$1'));
  return found === undefined ? fallback : ((found as string | null) ?? '');
}
