/** What becomes of the calls that pages make to their Ethereum provider. */
import { setting } from '@/config/settings';
import { limitedFetch } from '@/utils/http';
import type { PageCall } from '../types';

/** Answered by the node. Whatever isn't here or below, the wallet doesn't do. */
const READING = new Set([
  'eth_blockNumber',
  'eth_call',
  'eth_estimateGas',
  'eth_feeHistory',
  'eth_gasPrice',
  'eth_getBalance',
  'eth_getBlockByHash',
  'eth_getBlockByNumber',
  'eth_getBlockTransactionCountByHash',
  'eth_getBlockTransactionCountByNumber',
  'eth_getCode',
  'eth_getLogs',
  'eth_getStorageAt',
  'eth_getTransactionByHash',
  'eth_getTransactionCount',
  'eth_getTransactionReceipt',
  'eth_maxPriorityFeePerGas',
  'eth_syncing',
  'web3_clientVersion',
]);

/**
 * `sortCall` looks here last. The names ending in "_v3" and "_v4" are missing because it has
 * already handled them by then.
 */
const SIGNING = new Set([
  'eth_sendTransaction',
  'personal_sign',
  'eth_sign',
  'eth_signTypedData',
  'personal_ecRecover',
]);

/**
 * Carries the code and data that a page is to receive along with the message. A plain `Error`
 * would lose both.
 */
export class CallError extends Error {
  constructor(
    readonly code: number,
    message: string,
    readonly data?: unknown,
  ) {
    super(message);
  }
}

/**
 * Pages tell failures apart by these numbers, so they must keep their values: 4100 and 4200 come
 * from EIP-1193, -32602 and -32603 from JSON-RPC.
 */
export const UNAUTHORIZED = 4100;
export const UNSUPPORTED = 4200;
export const BUSY = -32002;
const WRONG_PARAMS = -32602;
const NODE_FAILED = -32603;

/**
 * Returns the node's result or throws a `CallError`. The HTTP status isn't looked at, so an error
 * that the node describes in its body still reaches the page with its own code.
 */
async function askNode(method: string, params: readonly unknown[]): Promise<unknown> {
  const response = await limitedFetch(setting('ETH_NODE'), {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ jsonrpc: '2.0', id: 1, method, params }),
  }).catch(() => null);
  // A failed request and a body that isn't JSON both end as null here, and so as the same error
  // below.
  const answer = (await response?.json().catch(() => null)) as {
    result?: unknown;
    error?: { code?: number; message?: string; data?: unknown };
  } | null;
  if (!answer) throw new CallError(NODE_FAILED, 'The Ethereum node did not answer.');
  const { error, result } = answer;
  if (error) throw new CallError(error.code ?? NODE_FAILED, error.message ?? 'The Ethereum node refused.', error.data);
  return result;
}

interface PageTransaction {
  to?: string;
  gas?: string;
  gasLimit?: string;
  data?: string;
  /** The newer name of `data`. */
  input?: string;
  chainId?: string | number;
}

const MAIN_NET = 1;

/**
 * Reduces the two names for the data and the two for the gas limit to one each, so that the
 * estimate and the sign card see the same transaction.
 */
async function completeTransaction(transaction: PageTransaction): Promise<PageTransaction> {
  const { input, gasLimit, ...rest } = transaction;
  const data = rest.data ?? input;
  // If only `input` is given, `data` has just taken its value and the check passes. If both are
  // given, they must be equal as text.
  if (input !== undefined && input !== data) throw new CallError(WRONG_PARAMS, '"data" and "input" differ.');
  // `Number` reads 1, "1" and "0x1" alike, while "0x38" becomes 56 and is refused. A missing chain
  // counts as the main net.
  if (Number(rest.chainId ?? MAIN_NET) !== MAIN_NET) throw new CallError(WRONG_PARAMS, 'This is another chain.');
  const whole = { ...rest, ...(data !== undefined && { data }) };
  // The page's own limit comes first, and the node is asked only if both names are missing.
  const gas = rest.gas ?? gasLimit ?? (await askNode('eth_estimateGas', [whole]));
  return { ...whole, gas: String(gas) };
}

/**
 * Answers the call as the sign card takes it, or null once `answer` was given what the node says. Fails with what the page
 * is to hear.
 */
export async function sortCall(call: PageCall, answer: (result: unknown) => void): Promise<PageCall | null> {
  const { method } = call;
  // Parameters that aren't a list are treated as none, so the destructuring below can't fail on
  // them.
  const params = Array.isArray(call.params) ? call.params : [];
  if (READING.has(method)) {
    // If the node fails, this throws before `answer` is called, so the page hears either a result
    // or an error.
    answer(await askNode(method, params));
    return null;
  }
  if (/^eth_signTypedData(_v[34])?$/.test(method)) {
    const [account, data] = params;
    // The first version of these messages named the account last, and was signed otherwise.
    if (typeof account !== 'string')
      throw new CallError(UNSUPPORTED, 'Only structured messages of EIP-712 are signed.');
    // All accepted versions leave under one name and with their data as text, so an object from
    // the page is turned into JSON first.
    return {
      ...call,
      method: 'eth_signTypedData',
      params: [account, typeof data === 'string' ? data : JSON.stringify(data)],
    };
  }
  if (method === 'eth_sendTransaction') {
    const [transaction] = params;
    if (typeof transaction !== 'object' || !transaction)
      throw new CallError(WRONG_PARAMS, 'The transaction is missing.');
    return { ...call, params: [await completeTransaction(transaction)] };
  }
  // Methods in neither set end here, "eth_signTypedData_v1" among them, because the pattern above
  // takes only no suffix, "_v3" or "_v4".
  if (!SIGNING.has(method)) throw new CallError(UNSUPPORTED, `The wallet does not know ${method}.`);
  return { ...call, params };
}
