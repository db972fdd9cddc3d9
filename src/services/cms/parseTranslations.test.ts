/*
 * Checks that the rules in `translationFields.ts`, the parser and the English catalogue agree with
 * each other. The tests turn documents, made by hand or by the sandbox, into a catalogue with
 * `parseTranslations` and compare its keys or texts with the English ones. `keysOf` flattens a
 * catalogue to dotted paths, so that a failed comparison names the texts concerned.
 */
import { createDocuments } from '@sandbox/cms/documents';
import { expect, test } from 'vitest';
import { ZEL_TOKEN_ADDRESS } from '@/config/tokens';
import type { Catalogue } from '@/i18n/catalogue';
import { EnglishTranslations } from '@/i18n/english';
import { parseLanguageList, parseTranslations } from './parseTranslations';
import { DOCUMENT_SECTIONS, FIELD_RULES } from './translationFields';

const text = (...paragraphs: string[]) => paragraphs.map((paragraph) => ({ text: paragraph }));

/**
 * Arrays and empty objects count as one key, like a text. So `debugMode` gives one path, and a
 * group without entries still appears in the list instead of vanishing from it.
 */
const keysOf = (tree: object, path = ''): string[] =>
  Object.entries(tree).flatMap(([name, value]) =>
    value && typeof value === 'object' && !Array.isArray(value) && Object.keys(value).length > 0
      ? keysOf(value, `${path}${name}.`)
      : [`${path}${name}`],
  );

test('the CMS documents of all types together have a field for every text of the English catalogue', () => {
  // The parser copies this group from the first entry of the list instead of reading it field by
  // field. Without it, the result would be an empty array and `keysOf` would list just
  // `browser.categoriesTranslate`.
  const categories = [EnglishTranslations.browser.categoriesTranslate];
  const documents = Object.keys(DOCUMENT_SECTIONS).map((type) => ({
    type,
    data: { categories_translate: categories },
  }));
  const english = keysOf(EnglishTranslations);
  // The order counts too. Within a section it follows the English catalogue, but the sections come
  // in the order of `DOCUMENT_SECTIONS`, which must therefore match the catalogue's order.
  expect(keysOf(parseTranslations(documents) as Catalogue)).toEqual(english);
  // Each rule must be for a text that exists. Otherwise its name is misspelt.
  const ruled = Object.entries(FIELD_RULES).flatMap(([group, { names, bare = [] }]) =>
    [...Object.keys(names ?? {}), ...bare].map((name) => `${group}.${name}`),
  );
  expect(ruled.filter((key) => !english.includes(key))).toEqual([]);
});

test('texts whose field in the CMS has an irregular name are found', () => {
  const data = {
    total_convert: text('Total', 'second paragraph'),
    alert_quote_base_check: text('Same!'),
    memo_info_alert_message_2: text(''),
    memo_error_message_xrp: text('Tag'),
    zel_hold: 'not a structured text',
  };
  const { swap } = parseTranslations([{ type: 'swap_flow', data }]) as { swap: typeof EnglishTranslations.swap };
  expect(swap.totalConvert).toBe('Total');
  // `swap` and `swap.confirmation` both have no prefix, so one field, `total_convert`, supplies
  // both texts.
  expect(swap.confirmation.totalConvert).toBe('Total');
  expect(swap.alert.quoteBaseCheck).toBe('Same!');
  // An empty paragraph stays an empty string. Null is for fields that are missing or aren't a list
  // of paragraphs, such as `zel_hold` here.
  expect(swap.memoInfoAlert.message2).toBe('');
  expect(swap.memoError.XRP).toBe('Tag');
  expect(swap.vipTier.RuxHold).toBeNull();
});

test('of two documents of the same type, the later one counts, and a document without data gives empty texts', () => {
  const first = { type: 'staking_screen', data: { title: text('one'), stake: text('one') } };
  const second = { type: 'staking_screen', data: { title: text('two'), unstake_explanation_zel: text('zel') } };
  // The later document replaces the whole section. Its missing `stake` becomes null and isn't
  // taken from the first document.
  expect(parseTranslations([first, second])?.staking).toMatchObject({
    title: 'two',
    stake: null,
    unstakeExplanation: { 1: null, [ZEL_TOKEN_ADDRESS]: 'zel' },
  });
  expect(parseTranslations([{ type: 'browser' }])?.browser).toMatchObject({
    categoriesTranslate: [],
    header: { menu: { debugMode: [null, null] } },
  });
  // This type isn't in `DOCUMENT_SECTIONS`, so no section is read and the result is null, not an
  // empty catalogue.
  expect(parseTranslations([{ type: 'feed_news' }])).toBeNull();
  expect(parseTranslations(undefined)).toBeNull();
});

test("each paragraph of the CMS's list becomes a language with its key and name", () => {
  expect(parseLanguageList(text('en-us,English', 'pt-br,Português,old', 'de'))).toEqual([
    { key: 'en-us', value: 'English' },
    { key: 'pt-br', value: 'Português' },
    { key: 'de', value: undefined },
  ]);
});

test.each(['pt-br', 'es-es'])(
  'the sandbox has a translation of every text in %s, each in its own field',
  async (lang) => {
    // The parser doesn't look at the language. Without this filter, documents of the same type in
    // other languages would replace each other.
    const documents = createDocuments('http://localhost', 0).filter((document) => document.lang === lang);
    const missing = (english: object, texts: object | null, path = ''): string[] =>
      Object.entries(english).flatMap(([name, value]) => {
        const found = (texts as Record<string, unknown> | null)?.[name];
        // Arrays are walked as well, with the index as the name. If a whole group is missing,
        // `found` is undefined and each of its non-empty texts is reported.
        if (value && typeof value === 'object') return missing(value, found as object, `${path}${name}.`);
        // Texts that are empty in English needn't have a translation. For the others, null and an
        // empty string both count as missing.
        return value && !found ? [path + name] : [];
      });
    const todo =
      'New texts belong in src/i18n/appTexts.ts. Texts of the CMS need a translation in sandbox/cms/phrases.ts';
    expect(missing(EnglishTranslations, parseTranslations(documents)), todo).toEqual([]);
  },
);
