/** An indexer's word for how much there is of a token. Transfers count with the same decimals: wrong ones multiply them. */
export function readHolding({ balance = '0', decimals = 0 }: { balance?: string; decimals?: number }) {
  if (!/^\d+$/.test(balance) || !Number.isInteger(decimals) || decimals < 0) {
    throw new Error("The indexer's answer can't be read");
  }
  return { balance, decimals };
}
