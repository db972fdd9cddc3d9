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

/**
 * Persian and Arabic keyboards have digits of their own, and a sign of their own before the decimals. Where that is a comma,
 * a phone's keypad has no dot: one that was just typed stands at the end, and none that parts the thousands does.
 */
const latin = (text: string) =>
  text.replace(/[٠-٩۰-۹]/g, (digit) => String((digit.charCodeAt(0) & 0xf) % 10)).replace(/٫|,$/g, '.');

/** Cleans what was typed, hands it to `change` and answers what that answers. */
export function formatText<Answer>(
  text: string,
  numbersOnly: boolean,
  change: (text: string) => Answer,
  type?: NumberType,
  precision = 0,
): Answer {
  if (!numbersOnly) return change(text);
  const [whole = '', fraction] = latin(text)
    .replace(/[^0-9.]/g, '')
    .split('.');
  return change(fraction === undefined || type === 'int' ? whole : `${whole}.${fraction.slice(0, precision)}`);
}
