/*
 * Checks `t` against the real English texts. The tests choose a language by changing the shared
 * `Translator` object, which `t` reads anew at each call, so the state must be restored after each
 * test. Casts to `TextKey` let a test pass keys that the type rejects.
 */
import { afterEach, expect, test } from 'vitest';
import { ZEL_TOKEN_ADDRESS } from '@/config/tokens';
import { EnglishTranslations } from './english';
import { type TextKey, Translator, t } from './translator';

afterEach(() => {
  Translator.locale = 'en-us';
  Translator.translations = { 'en-us': EnglishTranslations };
});

test("a text comes from the current language, or from English if it is missing there; an empty text isn't missing", () => {
  Translator.locale = 'pt-br';
  // `amount` and `available` show the difference between empty and missing: the search goes on
  // after null, but stops at an empty string.
  Translator.translations['pt-br'] = { send: { title: 'Enviar', amount: '', available: null } };
  expect(t('send.title')).toBe('Enviar');
  expect(t('send.amount')).toBe('');
  expect(t('send.available')).toBe('Available');
  expect(t('send.step2.memoError.XRP')).toMatch(/^The Tag/);
});

test('every placeholder gets the value of its own name', () => {
  // The value contains `$&`, which `replace` would turn into the matched placeholder if it got the
  // value as a string. It stays as it is because `t` passes a function.
  const range = t('buyCrypto.quoteOrder.rangeAlert', { minAmount: 5, maxAmount: 10, fiatSymbol: 'US$&' });
  expect(range).toBe('Minimum value: 5 US$& and maximum value: 10 US$&');
  expect(t('contract.card.options.selectedOption', { selectedOption: '1 hour' })).toBe(
    'Auto sign will be enabled for ',
  );
});

test("a name with characters that change the writing direction doesn't change the rest of the sentence", () => {
  expect(t('send.step1.error.withoutPrice', { token: '\u202eEVIL' })).toBe(
    t('send.step1.error.withoutPrice', { token: 'EVIL' }),
  );
});

test('a missing text is replaced by a message with its key', () => {
  expect(t('receive.chooseBox.qrcodeTitle')).toBe('Missing this translation receive.chooseBox.qrcodeTitle');
  expect(t('explainFee.descriptionBTC' as TextKey)).toBe('Missing this translation explainFee.descriptionBTC');
  // Objects inherit `toString`. If the search found inherited members, `t` would return a function
  // here, since it passes on whatever isn't a string.
  expect(t('send.toString' as TextKey)).toBe('Missing this translation send.toString');
});

test("the explanation of unstaking is found by the token's address, and the key of a section returns the whole section", () => {
  expect(t(`staking.unstakeExplanation.${ZEL_TOKEN_ADDRESS}`)).toMatch(/^To unstake ZEL/);
  expect(Object.keys(t('browser'))).toHaveLength(10);
});
