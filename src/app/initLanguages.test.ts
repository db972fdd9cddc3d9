/*
 * Tests which language and texts the app has after a start, with the CMS played by a sandbox that
 * can answer, fail or hang. The sandbox is started first, and the modules under test are imported
 * dynamically after it. Each test calls `start` as a launch would, then compares the translator,
 * the settings and the page. These are shared by all tests, so they are reset before each one.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';

const CMS = '/cms';
const sandbox = await startWalletSandbox();
const { initLanguages } = await import('./initLanguages');
const { Translator, t } = await import('@/i18n/translator');
const { EnglishTranslations } = await import('@/i18n/english');
const { CmsClient } = await import('@/services/cms/CmsClient');
const { keyValueStorage } = await import('@/wallet/keyValueStorage');
const { statusStore } = await import('@/wallet/status/statusStore');
const { TRANSLATIONS_STORAGE } = await import('@/config/storageKeys');

/**
 * Only watches the calls; the real client still runs.
 */
const request = vi.spyOn(CmsClient, 'fetchAllTranslations');
/**
 * Counts the starts of all tests, because the calls recorded by `request` add up over the whole
 * file, too.
 */
let startCount = 0;

/**
 * Resolves when `initLanguages` calls `onReady`, which can be before the CMS is asked.
 */
function start(device?: string) {
  startCount++;
  return new Promise<void>((resolve) => initLanguages(device, resolve));
}

const page = { documentElement: { lang: 'en' } };
vi.stubGlobal('document', page);

/** Returns the language in each place that stores it. */
const languages = () => ({
  texts: Translator.locale,
  settings: statusStore.language,
  page: page.documentElement.lang,
});

beforeEach(async () => {
  // An empty setting lets the language of the device decide.
  statusStore.language = '';
  Object.assign(Translator, { locale: 'en-us', translations: { 'en-us': EnglishTranslations } });
  await keyValueStorage.clean(TRANSLATIONS_STORAGE);
});

// Each start asks the CMS for texts, though some starts do so only a moment later. The CMS client would use an answer
// that is still on its way for the next test, too.
afterEach(async () => {
  // Has to come first, because a request that still hangs would keep the last line of this hook
  // waiting.
  sandbox.release();
  await vi.waitFor(() => expect(request).toHaveBeenCalledTimes(startCount));
  await Promise.all(request.mock.results.map(({ value }) => value));
});

test('a Brazilian phone shows Portuguese texts, and English ones where the CMS has no translation', async () => {
  await start('pt-BR');
  expect(languages()).toEqual({ texts: 'pt-br', settings: 'pt-br', page: 'pt-br' });
  expect(t('send.title')).toBe('Enviar');
  // Replaces a loaded text with null, as if the CMS had no translation for it.
  Object.assign(Translator.translations['pt-br'] as object, { send: { title: null } });
  expect(t('send.title')).toBe(EnglishTranslations.send.title);
  expect(Object.keys((await keyValueStorage.json(TRANSLATIONS_STORAGE)) ?? {})).toEqual(['pt-br']);

  sandbox.steer(CMS, 'hang');
  // Imitates a restart: the texts in memory are gone, but the stored ones and the language setting
  // remain. The setting `pt-br` therefore wins over the device's `en-GB`.
  Object.assign(Translator, { locale: 'en-us', translations: {} });
  const before = Date.now();
  await start('en-GB');
  expect(t('send.title'), 'the stored texts, in the chosen language').toBe('Enviar');
  expect(Date.now() - before, 'without waiting for the CMS').toBeLessThan(1_000);
});

test("values that aren't texts are ignored in the CMS's response and in stored translations", async () => {
  // Each value but `receiver` has the wrong type: an object, a list and a number instead of texts,
  // and a text where English has a group.
  const send = { title: { text: 'Enviar' }, amount: ['Montante'], available: 5, step2: 'Passo', receiver: 'Destino' };
  const stored = { 'pt-br': { send, browser: { categoriesTranslate: { games: 'Jogos', news: {} } } } };
  await keyValueStorage.setJSON(TRANSLATIONS_STORAGE, stored);
  // Without this failure, the delayed refresh could replace the stored texts under test.
  sandbox.steer(CMS, new Reply(503));
  await start('pt-BR');
  for (const key of ['send.title', 'send.amount', 'send.available', 'send.step2.memoError.XRP'] as const) {
    expect(t(key), key).toBeTypeOf('string');
  }
  // A group stays, even if it ends up empty like `step2`, while unusable texts such as `news` are
  // dropped.
  expect(Translator.translations['pt-br']).toEqual({
    send: { step2: {}, receiver: 'Destino' },
    browser: { categoriesTranslate: { games: 'Jogos' } },
  });
});

test("the wallet starts even if the translations can't be stored", async () => {
  // The write fails after the fetched texts are already in use, so the start still shows
  // Portuguese.
  const write = vi.spyOn(keyValueStorage, 'setJSON').mockRejectedValueOnce(new Error('full'));
  onTestFinished(() => write.mockRestore());
  await start('pt-BR');
  expect(t('send.title')).toBe('Enviar');
});

test.each([
  ['refuses', new Reply(500, '')],
  ['accepts and never answers', 'hang' as const],
])('if the CMS %s, a new wallet starts in English within five seconds', async (_, fault) => {
  sandbox.steer(CMS, fault);
  const before = Date.now();
  await start('pt-BR');
  // Leaves half a second of tolerance above the five seconds.
  expect(Date.now() - before).toBeLessThan(5_500);
  // The start sets `pt-br` before it asks the CMS, so all three places must be set back.
  expect(languages()).toEqual({ texts: 'en-us', settings: 'en-us', page: 'en-us' });
  expect(t('send.title')).toBe(EnglishTranslations.send.title);
});
