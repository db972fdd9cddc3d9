/** A TRON node by itself: the names of accounts, and contract calls outside the wallet's own accounts. */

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

/** Nodes answer their errors with status 200. */
export async function askTronNode<Answer extends object>(address: string, request: HttpRequest): Promise<Answer> {
  const answer = await requestData<Answer & { Error?: string }>(address, request);
  if (answer.Error !== undefined) throw new Error(`The TRON node failed: ${answer.Error}`);
  return answer;
}

/** An account's name on the chain; its address when it has none. */
export async function getAccountName(address: string): Promise<string> {
  const account = await askTronNode<{ account_name?: string }>(`${setting('TRON_NODE')}/wallet/getaccount`, {
    // Only accounts asked for in hexadecimal have their names in hexadecimal.
    body: { address: bytesToHex(decodeTronAddress(address)) },
  });
  return account.account_name ? decodeHexMessage(account.account_name) : address;
}

interface ContractCall {
  /** Of the contract. */
  address: string;
  /** Such as "transfer(address,uint256)". */
  command: string;
  params: ContractParameter[];
  /** Sun. */
  feeLimit?: number;
  issuer: string;
  /** Sun that go with the call. */
  amount?: string;
}

/** @public */
export const triggerSmartContract = ({ address, command, params, feeLimit = 30_000, issuer, amount }: ContractCall) =>
  walletSdk.triggerContract(COIN.TRX, issuer, address, command, params, { feeLimit, callValue: amount });

/** With a key that isn't the wallet's, in hexadecimal. @public */
export const signSmartContract = (built: SdkBuild, privateKey: string): SdkTransaction => ({
  ...built,
  signature: base64.encode(signTransaction(hexToBytes(built.rawTX), hexToBytes(privateKey))),
});

/** @public */
export const submitSmartContract = (signed: SdkTransaction) => walletSdk.broadcast(COIN.TRX, signed);
