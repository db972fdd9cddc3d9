/** Checks the amounts that enter the SDK. They have to be whole numbers of base units, as decimal text. */

/** The largest number that any of the chains can store. */
const MAX = 2n ** 256n - 1n;

/**
 * Reads a whole number of base units. Throws on signs, fractions, exponents, spaces and numbers that no chain can
 * store. `name` is what the error message calls the value, such as "fee".
 */
export function baseUnits(value: unknown, name = 'amount'): bigint {
  if (typeof value !== 'string' && !Number.isSafeInteger(value)) throw refusal(name);
  const text = String(value);
  if (!/^\d{1,78}$/.test(text) || BigInt(text) > MAX) throw refusal(name);
  return BigInt(text);
}

const refusal = (name: string) => new Error(`The ${name} is no whole number of base units`);

/**
 * Converts a decimal amount to base units. Some nodes return amounts such as "1.5" or "15e-1". Digits below a base unit
 * are cut off.
 */
export function unitsOfDecimal(value: unknown, decimals: number): bigint {
  const match = /^(\d{1,40})(?:\.(\d{1,40}))?(?:e([+-]?\d{1,2}))?$/i.exec(String(value));
  if (!match) throw new Error("The node's answer can't be read");
  const [, whole = '', fraction = '', exponent = '0'] = match;
  const shift = decimals - fraction.length + Number(exponent);
  const digits = BigInt(whole + fraction);
  return shift < 0 ? digits / 10n ** BigInt(-shift) : digits * 10n ** BigInt(shift);
}
