/** Client for ETH and BSC, which work in the same way. All data comes from a Blockbook indexer. */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { bytesToHex, concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { equalBytes } from '@scure/btc-signer/utils.js';
import { encodeCall } from '../abi.ts';
import { decodeEvmAddress, encodeEvmAddress } from '../addresses/accounts.ts';
import { baseUnits } from '../amounts.ts';
import { createBlockbook, type IndexedAddress, type IndexedTransaction, MAX_TRANSACTIONS } from '../blockbook.ts';
import { built, type Chain, type ChainContext, notBuilt, type SignedTransaction } from '../chain.ts';
import { type CoinId, chainFacts } from '../coins.ts';
import { shareRunning } from '../shareRunning.ts';
import type { ContractOptions, ContractParameter, SdkBuild } from '../types.ts';
import { firstOpenNonce, readSender, same } from './sender.ts';
import {
  decodeSigned,
  decodeUnsigned,
  type EvmTransaction,
  encodeUnsigned,
  intrinsicGas,
  messageContent,
  sign,
  signTransaction,
  transactionId,
} from './transaction.ts';
import { readTypedData } from './typedData.ts';

export function createEvmChain(coin: CoinId<'evm'>, context: ChainContext): Chain {
  const blockbook = createBlockbook(context);
  const { chainId, decimals } = chainFacts(coin);

  async function readAccount(address: string): Promise<IndexedAddress> {
    const account = await blockbook.address(address, 'tokenBalances');
    // The list of transactions shows how much the pending ones will spend. Older servers don't return `confirmedNonce`,
    // so for them the nonce is calculated from this list, too.
    const isListed = account.unconfirmedTxs > 0 || account.confirmedNonce === undefined;
    // Asks for some more transactions than are pending, because others may arrive between the two requests.
    return isListed ? blockbook.address(address, 'txs', account.unconfirmedTxs + 10) : account;
  }

  const readSenderAccount = shareRunning(readAccount);

  const nonceOf = ({ rawTX }: SignedTransaction) => decodeSigned(hexToBytes(rawTX)).nonce;

  async function readSenderOf(address: string, chosenNonce?: string) {
    const account = await readSenderAccount(address);
    const [lost] = context
      .lost(address)
      .map(nonceOf)
      .sort((one, other) => Number(one - other));
    return readSender(account, address, context.sent(address), chosenNonce || lost?.toString());
  }

  function plan(
    from: string,
    transaction: Omit<EvmTransaction, 'chainId'>,
    { isCovered = true, isReplacing = false, fee = costOf(transaction) } = {},
  ): SdkBuild {
    const { gasPrice, gasLimit, data } = transaction;
    if (gasPrice === 0n || gasLimit < intrinsicGas(data)) return notBuilt(coin, from, { code: 1 });
    // An unsigned transaction doesn't contain its sender, so the sender's address is put before it. `sign` checks this
    // address, and refuses to sign with another account's key.
    const parts = isCovered ? [decodeEvmAddress(from), encodeUnsigned({ ...transaction, chainId })] : [];
    return built(coin, from, bytesToHex(concatBytes(...parts)), {
      fees: String(fee),
      nonce: String(transaction.nonce),
      gasPrice: String(gasPrice),
      gasLimit: String(gasLimit),
      isReplacing,
    });
  }

  return {
    /**
     * Builds a transfer. If pending transactions have reserved a part of the amount, the result contains the fee but no
     * transaction to sign. The app needs this to show the fee of a transfer that will replace a pending one: until the
     * user has chosen the nonce, the coins still count as reserved.
     */
    async build({ from, to, amount, options }) {
      const gas = readGas(options);
      const { tokenID: token } = options;
      const sender = await readSenderOf(from, options.nonce);
      const { nonce } = sender;
      const isReplacing = Boolean(options.nonce);

      const held = token ? sender.token(token) : sender.coin;
      if (amount > held.balance) {
        return notBuilt(coin, from, amount <= held.balance + held.arriving ? { code: 2 } : { sendAll: !token });
      }
      if (token) {
        // A token transfer is built even if the sender can't pay for its gas, because the fee tells the user how many
        // coins are missing.
        const parameters: ContractParameter[] = [{ address: to }, { uint256: String(amount) }];
        const data = encodeCall('transfer(address,uint256)', parameters, decodeEvmAddress);
        const transfer = { ...gas, nonce, to: decodeEvmAddress(token), value: 0n, data };
        return plan(from, transfer, { isCovered: amount <= held.spendable, isReplacing });
      }
      if (held.balance <= costOf(gas)) return notBuilt(coin, from, { code: 1 });
      const missing = amount + costOf(gas) - held.spendable;
      const value = missing > 0n ? amount - missing : amount;
      const gasLimit = grantedGas(gas, held.spendable - value);
      const transfer = { ...gas, gasLimit, nonce, to: decodeEvmAddress(to), value, data: new Uint8Array() };
      return plan(from, transfer, {
        isCovered: amount <= held.spendable && value > 0n,
        isReplacing,
        fee: costOf(gas),
      });
    },

    async call(from, contract, method, parameters, options) {
      const gas = readGas(options);
      const value = weiOf(options.callValue);
      const data = method ? encodeCall(method, parameters, decodeEvmAddress) : dataBytes(options.contractData);
      const { nonce, coin: held } = await readSenderOf(from);
      const missing = value + costOf(gas) - held.spendable;
      if (missing > 0n) return notBuilt(coin, from, { code: missing <= held.arriving ? 2 : 1 });
      return plan(from, { ...gas, nonce, to: decodeEvmAddress(contract), value, data });
    },

    sign(rawTX, key) {
      const raw = hexToBytes(rawTX);
      const sender = decodeEvmAddress(encodeEvmAddress(secp256k1.getPublicKey(key)));
      if (!equalBytes(raw.subarray(0, sender.length), sender))
        throw new Error('The transaction belongs to another key');
      const transaction = decodeUnsigned(raw.subarray(sender.length));
      if (transaction.chainId !== chainId) throw new Error('The transaction belongs to another chain');
      const signed = signTransaction(transaction, key);
      return { rawTX: bytesToHex(signed.raw), signature: bytesToHex(signed.signature) };
    },

    transactionId: ({ rawTX }) => transactionId(hexToBytes(rawTX)),
    submit: ({ rawTX }) => blockbook.submit(`0x${rawTX}`),
    find: blockbook.find,
    uses: (signed) => [String(nonceOf(signed))],
    async ending(signed, from) {
      const nonce = nonceOf(signed);
      if (nonce >= firstOpenNonce(await readAccount(from), from)) return undefined;
      const id = transactionId(hexToBytes(signed.rawTX));
      const { transactions } = await blockbook.address(from, 'txs', MAX_TRANSACTIONS);
      const isRival = (one: IndexedTransaction) => one.id !== id && one.nonce === nonce && same(one.from[0], from);
      return transactions.some((one) => one.confirmations > 0 && isRival(one)) ? 'replaced' : undefined;
    },

    async account(address) {
      const account = await readAccount(address);
      const { spendable, arriving } = readSender(account, address, context.sent(address)).coin;
      return {
        balance: String(account.balance),
        unconfirmedBalance: String(spendable + arriving - account.balance),
        unconfirmedTxs: account.unconfirmedTxs,
        tokens: Object.fromEntries(
          account.tokens.map(({ contract, balance }) => [contract, { id: contract, balance: String(balance) }]),
        ),
        decimals,
      };
    },

    isContract: async (address) => (await blockbook.address(address, 'basic')).isContract,

    signMessage: (message, key) => messageSignature(messageContent(message), key),

    signTypedData(data, key) {
      const { content } = readTypedData(data) ?? {};
      if (!content) throw new Error('This is no structured message');
      return messageSignature(content, key);
    },
  };
}

function messageSignature(content: Uint8Array, key: Uint8Array): string {
  const { r, s, parity } = sign(content, key);
  return `0x${bytesToHex(concatBytes(r, s, Uint8Array.of(27 + parity)))}`;
}

type Gas = Pick<EvmTransaction, 'gasPrice' | 'gasLimit'>;

const readGas = ({ gasPrice, gasLimit }: ContractOptions): Gas => ({
  gasPrice: baseUnits(gasPrice, 'gas price'),
  gasLimit: baseUnits(gasLimit, 'gas limit'),
});

const PLAIN_GAS = 21_000n;
/**
 * Gas limit for a transfer to a contract. Running the contract's code takes a little more gas than a plain transfer.
 */
export const GRANTED_GAS = 30_000n;

/**
 * Raises the gas limit of a plain transfer, as far as the sender's remaining balance covers it, so that contracts can
 * be paid too. Unused gas costs nothing.
 */
function grantedGas({ gasPrice, gasLimit }: Gas, left: bigint): bigint {
  if (gasLimit !== PLAIN_GAS || gasPrice === 0n) return gasLimit;
  const payable = left / gasPrice;
  return payable < PLAIN_GAS ? PLAIN_GAS : payable < GRANTED_GAS ? payable : GRANTED_GAS;
}

/** Returns the most that the gas can cost, in wei. */
const costOf = ({ gasPrice, gasLimit }: Gas) => gasPrice * gasLimit;

/** Reads an amount of wei. Web pages give it in hexadecimal, or leave it out. */
const weiOf = (value = '') => (/^0x[0-9a-f]{1,64}$/i.test(value) ? BigInt(value) : baseUnits(value || '0', 'value'));

function dataBytes(hex = ''): Uint8Array {
  if (typeof hex !== 'string' || !/^(0x)?([0-9a-f]{2})*$/i.test(hex))
    throw new Error("The contract's data is no hexadecimal text");
  return hexToBytes(hex.replace(/^0x/i, ''));
}
