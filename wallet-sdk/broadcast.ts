/** Hands a signed transaction to its network, and tells whether it arrived. */
import type { Chain, SignedTransaction } from './chain.ts';
import { NoAnswer } from './http.ts';

/** Pauses before each question when the connection broke: the transaction may still be on its way. */
const PAUSES = [0, 1_000, 3_000];

/** Answers the id; fails only when the network doesn't have the transaction. */
export async function broadcast(chain: Chain, signed: SignedTransaction): Promise<string> {
  const id = chain.transactionId(signed);
  try {
    await chain.submit(signed);
  } catch (error) {
    // Also after a refusal: the network refuses what it has already.
    if (!(await isKnown(chain, id, error instanceof NoAnswer ? PAUSES : [0]))) throw error;
  }
  return id;
}

async function isKnown(chain: Chain, id: string, pauses: number[]): Promise<boolean> {
  for (const pause of pauses) {
    await new Promise((resolve) => setTimeout(resolve, pause));
    if (await chain.knows(id).catch(() => false)) return true;
  }
  return false;
}
