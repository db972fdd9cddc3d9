/** Direct requests to a TRON node: names of accounts, and contract calls from accounts that aren't in the wallet. */

import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { COIN, type ContractParameter, type SdkBuild, type SdkTransaction } from '@wallet-sdk';
import { decodeTronAddress } from '@wallet-sdk/addresses/accounts';
import { type HttpRequest, requestData } from '@wallet-sdk/http';
import { signTransaction } from '@wallet-sdk/tron/transaction';
import { setting } from '@/config/settings';
import { walletSdk } from '@/wallet/sdk';

/** @public */
export const decodeHexMessage = (hex: string) => new TextDecoder().decode(hexToBytes(hex));

/**
 * Sends a request to a TRON node. Throws if the answer contains an error, because nodes send errors with the HTTP
 * status 200.
 */
export async function askTronNode<Answer extends object>(address: string, request: HttpRequest): Promise<Answer> {
  const answer = await requestData<Answer & { Error?: string }>(address, request);
  if (answer.Error !== undefined) throw new Error(`The TRON node failed: ${answer.Error}`);
  return answer;
}

/** Returns an account's name on the chain, or the address if it has none. */
export async function getAccountName(address: string): Promise<string> {
  const account = await askTronNode<{ account_name?: string }>(`${setting('TRON_NODE')}/wallet/getaccount`, {
    // The node returns the name in hexadecimal only if the request contains the address in hexadecimal.
    body: { address: bytesToHex(decodeTronAddress(address)) },
  });
  return account.account_name ? decodeHexMessage(account.account_name) : address;
}

interface ContractCall {
  /** The contract's address. */
  address: string;
  /** The method's signature, such as "transfer(address,uint256)". */
  command: string;
  params: ContractParameter[];
  /** In sun. */
  feeLimit?: number;
  issuer: string;
  /** The TRX that are sent with the call, in sun. */
  amount?: string;
}

/** @public */
export const triggerSmartContract = ({ address, command, params, feeLimit = 30_000, issuer, amount }: ContractCall) =>
  walletSdk.triggerContract(COIN.TRX, issuer, address, command, params, { feeLimit, callValue: amount });

/** Signs a contract call with a private key that isn't in the wallet. The key is in hexadecimal. @public */
export const signSmartContract = (built: SdkBuild, privateKey: string): SdkTransaction => ({
  ...built,
  signature: base64.encode(signTransaction(hexToBytes(built.rawTX), hexToBytes(privateKey))),
});

/** @public */
export const submitSmartContract = (signed: SdkTransaction) => walletSdk.broadcast(COIN.TRX, signed);
