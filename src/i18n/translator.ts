/** Returns the texts that the wallet shows, by keys such as "send.title". */
import { valueAt } from '@/utils/valueAt';
import { appTexts } from './appTexts';
import { appTextsAbroad } from './appTextsAbroad';
import type { Catalogue } from './catalogue';
import { EnglishTranslations } from './english';

/** The keys of all texts in a catalogue, such as "send.title". */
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

/**
 * Invisible characters that change the writing direction. A token's name can contain them to change how the rest of a
 * sentence reads, so they are removed from all values that are put into a text.
 */
const DIRECTION_MARKS = /[\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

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
 * Returns a text in the current language, or in English if there is no translation. Replaces its placeholders with
 * `values`. For the name of a section, returns all texts in that section.
 */
export function t(key: SectionKey): Catalogue;
export function t(key: TextKey, values?: TextValues): string;
export function t(key: string, values: TextValues = {}) {
  const found = lookUp(key) ?? `Missing this translation ${key}`;
  if (typeof found !== 'string') return found;
  return found.replace(/{{(\w+)}}/g, (_, name: string) => String(values[name] ?? '').replace(DIRECTION_MARKS, ''));
}
