/**
 * Converts the CMS's translation documents of a language to a catalogue of texts, with the same structure as the
 * English one.
 */
import { ZEL_TOKEN_ADDRESS } from '@/config/tokens';
import type { Catalogue } from '@/i18n/catalogue';
import { EnglishTranslations } from '@/i18n/english';
import type { CmsDocument, TextBlock } from './documents';
import { DOCUMENT_SECTIONS, FIELD_RULES } from './translationFields';

/** @public */
export type TranslationDocumentType = keyof typeof DOCUMENT_SECTIONS;

export interface LanguageOption {
  key: string;
  value?: string;
}

/** Returns the first paragraph of a text field, or null if the document doesn't have the field. */
export function fieldText(document: CmsDocument, field: string): string | null {
  const blocks = document.data?.[field];
  const text: unknown = Array.isArray(blocks) ? (blocks[0] as TextBlock | undefined)?.text : null;
  return typeof text === 'string' ? text : null;
}

const snakeCase = (name: string) =>
  name
    .replace(/([a-z0-9])([A-Z])/g, '$1_$2')
    .replace(/([A-Za-z])(\d)/g, '$1_$2')
    .toLowerCase();

/** Returns the name of the CMS field that contains a text of the catalogue. */
export function fieldName(group: string, name: string) {
  const { prefix = '', suffix = '', bare, names } = FIELD_RULES[group] ?? {};
  return names?.[name] ?? (bare?.includes(name) ? snakeCase(name) : prefix + snakeCase(name) + suffix);
}

/** Entries of the catalogue that aren't simply the text of one field. */
const SPECIAL: Readonly<Record<string, (document: CmsDocument) => Catalogue[string]>> = {
  'browser.categoriesTranslate': (document) => {
    const group = document.data?.categories_translate;
    return ((Array.isArray(group) && group[0]) || []) as Catalogue;
  },
  'browser.header.menu.debugMode': (document) => [
    fieldText(document, 'enable_debug_mode'),
    fieldText(document, 'disable_debug_mode'),
  ],
  'staking.unstakeExplanation': (document) => ({
    1: fieldText(document, 'unstake_explanation_trx'),
    [ZEL_TOKEN_ADDRESS]: fieldText(document, 'unstake_explanation_zel'),
  }),
  'submitTransaction.exchange': () => ({}),
};

function readGroup(document: CmsDocument, group: string, shape: object): Catalogue {
  return Object.fromEntries(
    Object.entries(shape).map(([name, english]) => {
      const path = `${group}.${name}`;
      if (SPECIAL[path]) return [name, SPECIAL[path](document)];
      if (english && typeof english === 'object') return [name, readGroup(document, path, english)];
      return [name, fieldText(document, fieldName(group, name))];
    }),
  );
}

const isTranslation = (type: string): type is TranslationDocumentType => Object.hasOwn(DOCUMENT_SECTIONS, type);

/**
 * Returns the catalogue, or null if no document contains translations. If there are two documents of the same type, the
 * later one counts.
 */
export function parseTranslations(documents?: readonly CmsDocument[] | null): Catalogue | null {
  const sections = (documents ?? []).flatMap((document) =>
    isTranslation(document.type)
      ? DOCUMENT_SECTIONS[document.type].map(
          (section) => [section, readGroup(document, section, EnglishTranslations[section])] as const,
        )
      : [],
  );
  return sections.length > 0 ? Object.fromEntries(sections) : null;
}

/** Reads the list of languages. Each block contains a code and a name, such as "pt-br,Português". */
export const parseLanguageList = (blocks: readonly TextBlock[]): LanguageOption[] =>
  blocks.map(({ text }) => {
    const [key = '', value] = text.split(',');
    return { key, value };
  });
