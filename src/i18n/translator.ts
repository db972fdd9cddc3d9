/** Every text that the wallet shows comes from here, by its dotted key. */
import { valueAt } from '@/utils/valueAt';
import { appTexts } from './appTexts';
import { appTextsAbroad } from './appTextsAbroad';
import type { Catalogue } from './catalogue';
import { EnglishTranslations } from './english';

/** Dotted paths of a tree: those of its texts, and those of its sections. */
type TextPaths<Tree> = {
  [Name in keyof Tree & (string | number)]: Tree[Name] extends string | null
    ? `${Name}`
    : Tree[Name] extends readonly unknown[]
      ? never
      : `${Name}.${TextPaths<Tree[Name]>}`;
}[keyof Tree & (string | number)];

export type TextKey = TextPaths<typeof EnglishTranslations> | TextPaths<typeof appTexts>;
export type SectionKey = keyof typeof EnglishTranslations;

export type TextValues = Readonly<Record<string, string | number | null | undefined>>;

export const Translator = {
  /** A lower-case language tag, such as pt-br. */
  locale: 'en-us',
  defaultLocale: 'en-us',
  translations: { 'en-us': EnglishTranslations } as Record<string, Catalogue>,
};

/** Signs that nobody sees, and that write what follows them from right to left: names of tokens may hold some. */
const TURNING = /[\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

function lookUp(key: string) {
  const { locale, defaultLocale, translations } = Translator;
  const find = (catalogue: Catalogue | undefined) => valueAt(catalogue, key) as Catalogue[string] | undefined;
  return (
    find(translations[locale]) ??
    find(appTextsAbroad[locale.slice(0, 2)]) ??
    find(translations[defaultLocale]) ??
    find(appTexts)
  );
}

/**
 * The text of the current language, else of English, with its `{{values}}` put in. A section's name answers its whole
 * tree.
 */
export function t(key: SectionKey): Catalogue;
export function t(key: TextKey, values?: TextValues): string;
export function t(key: string, values: TextValues = {}) {
  const found = lookUp(key) ?? `Missing this translation ${key}`;
  if (typeof found !== 'string') return found;
  return found.replace(/{{(\w+)}}/g, (_, name: string) => String(values[name] ?? '').replace(TURNING, ''));
}
