/*
 * Checks number fields in both directions: how a value is shown, and how typed or pasted text is
 * cleaned.
 */
import { describe, expect, it } from 'vitest';
import { formatText, formatValue } from './numberText';

describe('formatValue', () => {
  // The string '0' stays visible, but the number 0 gives an empty field, as only the number is
  // falsy. The last row guards against exponents: `String(0.0000001)` would be '1e-7'.
  it.each([
    ['1234567.891', 'float', 6, '1,234,567.891'],
    ['0.1234567', 'float', 6, '0.123456'],
    ['1000', 'float', 6, '1,000'],
    ['999', 'float', 6, '999'],
    ['12.', 'float', 6, '12.'],
    ['.5', 'float', 6, '.5'],
    ['1234.56', 'int', 6, '1,234'],
    ['12.5', 'float', 0, '12'],
    ['0', 'float', 6, '0'],
    [0, 'float', 6, ''],
    [undefined, 'float', 6, ''],
    [0.0000001, 'float', 8, '0.0000001'],
  ])('shows %s of type %s with %i decimals as "%s"', (value, type, precision, shown) => {
    expect(formatValue(value, true, type, precision)).toBe(shown);
  });

  it('returns values unchanged if the field is not limited to numbers', () => {
    expect(formatValue('1234,5', false, 'int', 2)).toBe('1234,5');
  });
});

describe('formatText', () => {
  // With 0 decimals, '12.5' keeps its dot and becomes '12.'; only the type 'int' drops the dot
  // too.
  it.each([
    ['1,234.5678', 'float', 2, '1234.56'],
    ['1.2.3', 'float', 2, '1.2'],
    ['-5', 'float', 2, '5'],
    ['12a3.4', 'int', 2, '123'],
    ['12.5', 'float', 0, '12.'],
    ['12,', 'float', 2, '12.'],
    ['۱۵۰', 'int', 0, '150'],
    ['٩٨٬٧٦٥٫٤٣', 'float', 2, '98765.43'],
  ])('cleans %s of type %s with %i decimals to %s', (typed, type, precision, cleaned) => {
    expect(formatText(typed, true, (text) => text, type, precision)).toBe(cleaned);
  });

  // The text shown before decides what a comma means. '1,23' is '1,234' after one deletion, so its
  // comma separates thousands; '0,5' can't come from '1,234' by one key press, so it counts as
  // pasted and its comma as decimal.
  it.each([
    ['12,5', '', '12.5'],
    ['0,5', '1,234', '0.5'],
    ['0,125', '', '0.125'],
    ['1,234', '', '1234'],
    ['1,23', '1,234', '123'],
    ['1,2345', '1,234', '12345'],
  ])('turns %s, typed or pasted over "%s", into %s', (text, shown, cleaned) => {
    expect(formatText(text, true, (answer) => answer, 'float', 6, shown)).toBe(cleaned);
  });
});
