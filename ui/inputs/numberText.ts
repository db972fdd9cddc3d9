/** The number mode of text inputs: what is typed becomes a plain decimal text, which is shown with its thousands apart. */
import { BigNumber } from 'bignumber.js';

/** "int" takes whole numbers; any other type, or none, takes decimals. */
export type NumberType = string | undefined;
type InputValue = string | number | null | undefined;

const groupThousands = (digits: string) => digits.replace(/\d(?=(?:\d{3})+(?:\s|$))/g, '$&,');

/** The text to show for a value. Without `numbersOnly` the value passes unchanged. */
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

/** Whether one key made it of what stood there. */
function isTyped(text: string, shown: string): boolean {
  let same = 0;
  while (same < text.length && text[same] === shown[same]) same++;
  const [short, long] = text.length < shown.length ? [text, shown] : [shown, text];
  return long.length - short.length === 1 && long.endsWith(short.slice(same));
}

/**
 * Persian and Arabic keyboards have digits of their own, and a sign of their own before the decimals. Where that is a comma,
 * a phone's keypad has no dot: one that was just typed stands at the end. Any other comma parts the thousands, unless the
 * number was pasted, and it parts none.
 */
function latin(text: string, shown: string) {
  const digits = text.replace(/[٠-٩۰-۹]/g, (digit) => String((digit.charCodeAt(0) & 0xf) % 10)).replace(/٫|,$/g, '.');
  const isPasted = /^\D*\d*,\d+\D*$/.test(digits) && !isTyped(text, shown);
  return isPasted && !/[1-9]\d{0,2},\d{3}\D*$/.test(digits) ? digits.replace(',', '.') : digits;
}

/** Cleans what was typed or pasted over the text `shown`, hands it to `change` and answers what that answers. */
export function formatText<Answer>(
  text: string,
  numbersOnly: boolean,
  change: (text: string) => Answer,
  type?: NumberType,
  precision = 0,
  shown = '',
): Answer {
  if (!numbersOnly) return change(text);
  const [whole = '', fraction] = latin(text, shown)
    .replace(/[^0-9.]/g, '')
    .split('.');
  return change(fraction === undefined || type === 'int' ? whole : `${whole}.${fraction.slice(0, precision)}`);
}
