/** Amounts at the SDK's borders: whole base units as decimal text, nothing else. */

/** No chain here counts further. */
const MAX = 2n ** 256n - 1n;

/** Refuses signs, fractions, exponents, blanks and numbers that no chain could hold. `name` tells which value is wrong. */
export function baseUnits(value: unknown, name = 'amount'): bigint {
  if (typeof value !== 'string' && !Number.isSafeInteger(value)) throw refusal(name);
  const text = String(value);
  if (!/^\d{1,78}$/.test(text) || BigInt(text) > MAX) throw refusal(name);
  return BigInt(text);
}

const refusal = (name: string) => new Error(`The ${name} is no whole number of base units`);

/** Some nodes answer amounts as decimals, such as "1.5" or "15e-1". What is smaller than a base unit is cut off. */
export function unitsOfDecimal(value: unknown, decimals: number): bigint {
  const match = /^(\d{1,40})(?:\.(\d{1,40}))?(?:e([+-]?\d{1,2}))?$/i.exec(String(value));
  if (!match) throw new Error("The node's answer can't be read");
  const [, whole = '', fraction = '', exponent = '0'] = match;
  const shift = decimals - fraction.length + Number(exponent);
  const digits = BigInt(whole + fraction);
  return shift < 0 ? digits / 10n ** BigInt(-shift) : digits * 10n ** BigInt(shift);
}
