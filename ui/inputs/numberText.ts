/**
 * Number fields: turns typed text into a plain decimal number such as "1234.5", and shows the number with thousands
 * separators.
 */
import { BigNumber } from 'bignumber.js';

/** "int" accepts whole numbers only; any other type, or none, accepts decimals. */
export type NumberType = string | undefined;
type InputValue = string | number | null | undefined;

const groupThousands = (digits: string) => digits.replace(/\d(?=(?:\d{3})+(?:\s|$))/g, '$&,');

/** Returns the text that the field shows for a value. Without `numbersOnly` the value is returned unchanged. */
export function formatValue<Value extends InputValue>(
  value: Value,
  numbersOnly = false,
  type?: NumberType,
  precision = 0,
): Value | string {
  if (!numbersOnly) return value;
  if (!value) return '';
  const text = typeof value === 'number' ? new BigNumber(value).toFixed() : String(value);
  const [whole = '', fraction] = text.split('.');
  if (fraction === undefined || type === 'int' || precision <= 0) return groupThousands(whole);
  return `${groupThousands(whole)}.${fraction.slice(0, precision)}`;
}

/** Returns whether `text` is `shown` with one character added or removed, as after a single key press. */
function isTyped(text: string, shown: string): boolean {
  let same = 0;
  while (same < text.length && text[same] === shown[same]) same++;
  const [short, long] = text.length < shown.length ? [text, shown] : [shown, text];
  return long.length - short.length === 1 && long.endsWith(short.slice(same));
}

/**
 * Converts Persian and Arabic digits to 0–9, and decimal commas to dots.
 *
 * A comma at the end was just typed and starts the decimals, because in many countries the phone's keypad has a comma
 * and no dot. Any other comma separates thousands, since the field shows numbers that way. The exception is a pasted
 * number whose comma can't separate thousands, such as "12,5".
 */
function toPlainDigits(text: string, shown: string) {
  const digits = text.replace(/[٠-٩۰-۹]/g, (digit) => String((digit.charCodeAt(0) & 0xf) % 10)).replace(/٫|,$/g, '.');
  const isPasted = /^\D*\d*,\d+\D*$/.test(digits) && !isTyped(text, shown);
  return isPasted && !/[1-9]\d{0,2},\d{3}\D*$/.test(digits) ? digits.replace(',', '.') : digits;
}

/**
 * Cleans text that was typed or pasted into a field that showed `shown`. Passes the cleaned text to `change` and
 * returns its result.
 */
export function formatText<Answer>(
  text: string,
  numbersOnly: boolean,
  change: (text: string) => Answer,
  type?: NumberType,
  precision = 0,
  shown = '',
): Answer {
  if (!numbersOnly) return change(text);
  const [whole = '', fraction] = toPlainDigits(text, shown)
    .replace(/[^0-9.]/g, '')
    .split('.');
  return change(fraction === undefined || type === 'int' ? whole : `${whole}.${fraction.slice(0, precision)}`);
}
