/** Converts the calls of an Ethereum page that need the user's signature into requests for the sign card. */
import { COIN } from '@wallet-sdk/coins';
import { messageSigner } from '@wallet-sdk/evm/transaction';
import { INVALID } from '../../page/errors';
import { type DappRequest, type PageCall, type ReplyToPage, refusal, type TrySign } from '../types';
import { DApp } from './DApp';
import { plainMessage } from './ethereumRequest';
import { ethereumMessage } from './messages';

const isHex = (value: unknown): value is string => /^0x([\da-f]{2})*$/i.test(String(value));

/**
 * Handles calls that need the sign card, and also `personal_ecRecover`. `_address` is unused, because the sign card
 * already has the account.
 */
async function resolve(_address: string, call: PageCall, reply: ReplyToPage, trySign: TrySign): Promise<void> {
  const { id, method, url, params = [] } = call;
  const [first, second] = params;
  const signMessage = (data: unknown, from: unknown) => {
    const request = { family: COIN.ETH, type: 'signup', data, url, jsonrpc: '2.0', id } as const;
    return trySign({ ...request, from: from as DappRequest['from'] }, reply);
  };

  if (method === 'eth_sendTransaction') return trySign({ ...call, type: 'contract' }, reply);
  if (method === 'personal_sign') return signMessage(plainMessage(first), second);
  if (method === 'eth_sign' && isHex(second)) return signMessage(second, first);
  // Typed data is signed only if the first parameter is the address. The oldest version of `eth_signTypedData`, in
  // which the address is the second parameter, isn't supported.
  if (/^eth_signTypedData(_v[34])?$/.test(method) && typeof first === 'string') return signMessage(second, first);
  if (method === 'personal_ecRecover') return reply(recover(first, second));
  console.warn(`not found ${method}`);
  reply(refusal(INVALID, `${method} can't be asked like this.`));
}

/** Returns the account that signed a message. Signs nothing and doesn't ask the user. */
function recover(message: unknown, signature: unknown) {
  try {
    return { result: messageSigner(ethereumMessage(String(message)), String(signature)), error: null };
  } catch {
    return refusal(INVALID, 'This is no signature.');
  }
}

export const ethProvider = { resolve, DApp };
