/** Amounts at the SDK's border: whole base units as decimal text, nothing else. */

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
