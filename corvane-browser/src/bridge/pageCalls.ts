/**
 * Handles the calls that pages make to the wallet's providers. Read calls are sent to the chain's node; calls that need
 * a signature are prepared for the sign card.
 */
import { HttpError, type HttpRequest, requestJson } from '@wallet-sdk/http';
import { setting } from '@/config/settings';
import { NODE_FAILED, ProviderError, UNSUPPORTED } from '../../page/errors';
import { getEstimatedFee } from '../sign/estimatedFee';
import { type PageTransaction, readTransaction } from '../sign/ethereumRequest';
import type { DappRequest, PageCall } from '../types';

const GWEI = 1e9;

/**
 * Methods that the Ethereum node answers. The wallet refuses all methods that are neither here nor in `SIGN_METHODS`.
 */
const READ_METHODS = new Set([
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

const SIGN_METHODS = /^(eth_sendTransaction|personal_sign|eth_sign|eth_signTypedData(_v[34])?|personal_ecRecover)$/;

/**
 * Sends a request to a node on behalf of a page, because most nodes refuse requests that come directly from web pages.
 */
async function askServer(url: string, request?: HttpRequest): Promise<object> {
  const answer = await requestJson(url, request).catch((error) => error instanceof HttpError && error.body);
  if (!answer || typeof answer !== 'object') throw new ProviderError(NODE_FAILED, 'The node did not answer.');
  return answer;
}

async function askEthereum(method: string, params: readonly unknown[]): Promise<unknown> {
  const answer = await askServer(setting('ETH_NODE'), { body: { jsonrpc: '2.0', id: 1, method, params } });
  const { error, result } = answer as {
    result?: unknown;
    error?: { code?: number; message?: string; data?: unknown };
  };
  if (error) throw new ProviderError(error.code ?? NODE_FAILED, error.message ?? 'The node refused.', error.data);
  return result;
}

const tronNode = (path: string) => `${setting('TRON_NODE')}/${path}`;

async function isOnTron(id: unknown): Promise<boolean> {
  // The pending transactions must be checked first. In the opposite order, a transaction that is mined between the two
  // requests would be in neither answer.
  for (const question of ['gettransactionfrompending', 'gettransactionbyid']) {
    const found = await askServer(tronNode(`wallet/${question}`), { body: { value: id } });
    if (id && 'txID' in found && found.txID === id) return true;
  }
  return false;
}

/**
 * Sends a signed transaction to the TRON node. TRON pages request this after the wallet has signed. If the node doesn't
 * answer, checks whether the node has received the transaction anyway. Otherwise the page would get an error and might
 * let the user pay again.
 */
async function broadcastOnTron(url: string, transaction: { txID?: unknown }) {
  try {
    return await askServer(url, { body: transaction });
  } catch {
    const { txID } = transaction;
    if (await isOnTron(txID).catch(() => false)) return { result: true, txid: txID };
    throw new ProviderError(NODE_FAILED, 'The node did not answer. The transaction may be on its way.');
  }
}

/**
 * Sends a page's request to the TRON node. Only paths of the node's HTTP API are allowed, so that pages can't reach
 * anything else on that server.
 */
async function askTron([path, payload, verb]: readonly unknown[]): Promise<unknown> {
  if (!/^(wallet|walletsolidity)\/\w+$/.test(String(path)))
    throw new ProviderError(UNSUPPORTED, `No ${path} on this node.`);
  const url = tronNode(String(path));
  if (path === 'wallet/broadcasttransaction') return broadcastOnTron(url, Object(payload));
  if (verb === 'post') return askServer(url, { body: Object(payload) });
  const query = new URLSearchParams(Object.entries(Object(payload)).map(([name, value]) => [name, String(value)]));
  return askServer(`${url}?${query}`);
}

const hexadecimal = (value: bigint) => `0x${value.toString(16)}`;

/**
 * Returns the gas limit for a transaction. Contract calls get 1.5 times the node's estimate, because other transactions
 * may change the contract's state first, and a call that runs out of gas fails and still costs its fee. If the account
 * can't pay for that much gas, returns what it can pay for, but at least the estimate.
 */
async function gasFor(transaction: PageTransaction, request: object, from: string): Promise<string> {
  const estimate = BigInt((await askEthereum('eth_estimateGas', [{ ...request, from }])) as string);
  if (!transaction.data) return hexadecimal(estimate);
  const [balance, fee] = await Promise.all([
    askEthereum('eth_getBalance', [from, 'latest']),
    getEstimatedFee().catch(() => null),
  ]);
  const wanted = (estimate * 3n) / 2n;
  const left = BigInt(balance as string) - transaction.value;
  const payable = fee ? left / BigInt(Math.ceil(fee.high * GWEI)) : wanted;
  if (payable >= wanted) return hexadecimal(wanted);
  return hexadecimal(payable > estimate ? payable : estimate);
}

/**
 * Adds a gas limit unless the page has set one. Leaves the call unchanged if it can't be read or no account is chosen,
 * because such a call is refused later.
 */
async function withGas(call: PageCall, params: readonly unknown[], from: string): Promise<PageCall> {
  const request = Object(params[0]);
  const transaction = from && !request.gas && tryToRead({ ...call, params, type: 'contract' });
  if (!transaction) return { ...call, params };
  return { ...call, params: [{ ...request, gas: await gasFor(transaction, request, from) }] };
}

function tryToRead(request: DappRequest): PageTransaction | null {
  try {
    return readTransaction(request);
  } catch {
    return null;
  }
}

/**
 * Handles a page's call. A read call is sent to the node: its result goes to `answer`, and the function returns null. A
 * call that needs the sign card is returned in the form that the card expects. Throws the error that the page is to
 * receive.
 */
export async function answerOrPrepare(
  call: PageCall,
  account: string,
  answer: (result: unknown) => void,
): Promise<PageCall | null> {
  const { method } = call;
  const params = Array.isArray(call.params) ? call.params : [];
  if (READ_METHODS.has(method)) {
    answer(await askEthereum(method, params));
    return null;
  }
  if (method === 'tron_request') {
    answer(await askTron(params));
    return null;
  }
  // Libraries recognise this error message and then use another method.
  if (!SIGN_METHODS.test(method)) throw new ProviderError(UNSUPPORTED, `The method ${method} does not exist.`);
  return method === 'eth_sendTransaction' ? withGas(call, params, account) : { ...call, params };
}
