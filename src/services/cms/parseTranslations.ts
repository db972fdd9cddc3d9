/** Turns the CMS's translation documents of one language into a catalogue of the shape of the English one. */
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

/** The first paragraph of a structured text; null when the document lacks it. */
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

/** The CMS field that fills a text. */
export function fieldName(group: string, name: string) {
  const { prefix = '', suffix = '', bare, names } = FIELD_RULES[group] ?? {};
  return names?.[name] ?? (bare?.includes(name) ? snakeCase(name) : prefix + snakeCase(name) + suffix);
}

/** Leaves that aren't one text of one field. */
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

/** Of two documents of one type the later one stands. Null when no document holds translations. */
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

/** Each block reads "pt-br,Português". */
export const parseLanguageList = (blocks: readonly TextBlock[]): LanguageOption[] =>
  blocks.map(({ text }) => {
    const [key = '', value] = text.split(',');
    return { key, value };
  });
