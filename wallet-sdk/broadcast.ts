/** Hands a signed transaction to its network, and tells whether it arrived. */
import type { Chain, SignedTransaction } from './chain.ts';
import { NoAnswer } from './http.ts';

/**
 * Pauses before each question when the connection broke. The transaction may still be on its way, and a phone that lost
 * its network can't ask: who is told too soon that a payment failed pays twice.
 */
const PAUSES = [0, 1_000, 3_000, 6_000, 10_000, 20_000];
/** So often the network must say that it doesn't have the transaction. */
const DENIALS = 3;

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
  let denials = 0;
  for (const pause of pauses) {
    await new Promise((resolve) => setTimeout(resolve, pause));
    const answer = await chain.knows(id).catch(() => undefined);
    if (answer) return true;
    if (answer === false && ++denials === DENIALS) break;
  }
  return false;
}
