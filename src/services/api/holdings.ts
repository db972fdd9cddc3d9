/**
 * An indexer's word for how much there is of a token. Transfers count with the same decimals: wrong ones multiply them.
 * Where it doesn't tell them, those count that are `known`.
 */
export function readHolding(
  { balance = '0', decimals }: { balance?: string; decimals?: number },
  known = 0,
): { balance: string; decimals: number } {
  const told = decimals === undefined ? known : decimals;
  if (!/^\d+$/.test(balance) || !Number.isInteger(told) || told < 0) {
    throw new Error("The indexer's answer can't be read");
  }
  return { balance, decimals: told };
}
