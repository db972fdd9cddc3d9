/*
 * Checks how visits, amounts, colours and texts become what the browser shows. The date language
 * and the `navigator` global outlive a single test, so a test that changes one has to restore it.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { setTimeLanguage } from '@/i18n/times';
import { getColor, groupData, gweiFormat } from './formats';
import { findTerm, getTermsByLocation } from './terms';

afterEach(() => vi.unstubAllGlobals());

test('visits are grouped by local day, in the order of the first visits', () => {
  const visit = (...at: [number, number, number, number]) => ({ update_at: new Date(...at).toISOString() });
  // Months count from 0, so 2 is March. The hours are local, like the days that `groupData` forms.
  const late = visit(2026, 2, 5, 23);
  const early = visit(2026, 2, 5, 0);
  const dayBefore = visit(2026, 2, 4, 12);
  expect(groupData([late, dayBefore, early])).toEqual([
    { day: '05 Mar 2026', data: [late, early] },
    { day: '04 Mar 2026', data: [dayBefore] },
  ]);
  // Registered before the language changes, so that English dates return even if the assertion
  // below fails.
  onTestFinished(() => setTimeLanguage('en-us'));
  setTimeLanguage('pt-br');
  expect(groupData([{ update_at: new Date(2026, 11, 24).toISOString() }])[0]?.day).toBe('24 dez 2026');
});

test('amounts of wei are formatted in gwei', () => {
  expect([0, 21e9, '1234500000000'].map(gweiFormat)).toEqual(['0.000000000', '21.000000000', '1,234.500000000']);
});

test('a light colour gets a darker shade, and a dark colour a lighter one', () => {
  // The weighted brightness of #102030 is 29.04, not above 127, so 16, 32 and 48 are multiplied by
  // 1.8 and rounded to 29, 58 and 86: 1d3a56. Black needs its own case, because multiplied zeros
  // stay black.
  expect(['#fff', '#000000', '#102030'].map((color) => getColor(color))).toEqual(['#333333', '#fff', '#1d3a56']);
});

test.for([
  ['pt-BR', 'Histórico', 'High Risk'],
  ['pt-US', 'Histórico', 'High Risk'],
  ['pt-PT', 'History', 'High Risk'],
  ['en-US', 'History', 'High Risk'],
] as const)('on a device set to %s, texts without a translation are in English', ([locale, history, risk]) => {
  vi.stubGlobal('navigator', { languages: [locale] });
  const terms = getTermsByLocation();
  expect(findTerm(terms, 'history.title')).toBe(history);
  expect(findTerm(terms, 'sign.details.highRisk.highRisk')).toBe(risk);
  expect(findTerm(terms, 'header.menu.debugMode[1]')).toMatch(/debug/);
  expect(findTerm(terms, 'categoriesTranslate.unknown', 'Own')).toBe('Own');
  expect(findTerm(terms, 'categoriesTranslate.earn_description', 'Own')).toBe('');
});
