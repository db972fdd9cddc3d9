/**
 * The JSON-RPC API of an Ethereum or BSC node, which web pages in the wallet's browser use. Only calls that read are
 * supported.
 */
import { getAddress, toBeHex, zeroPadValue } from 'ethers';
import { type BackEnd, Reply, type SandboxRequest } from '../types.ts';
import { EVM_COINS, type EvmLedger, type EvmTransaction } from './evmLedger.ts';
import { Refusal } from './refusal.ts';

type Json = Record<string, unknown>;

/**
 * Writes a number as JSON-RPC does, without leading zeros: 255 gives 0xff and 0 gives 0x0.
 */
const hex = (value: bigint | number) => `0x${value.toString(16)}`;
const NOTHING = zeroPadValue('0x', 32);
/**
 * 512 hex digits are the 256 bytes of a bloom filter. With no bit set it matches the empty `logs`
 * of a receipt.
 */
const NO_LOGS = `0x${'0'.repeat(512)}`;
const REVERTED = 3;

/**
 * An error that brings its own JSON-RPC code. `answer` puts that code into the reply, while other
 * errors that it reports get -32602.
 */
class Failure extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message);
  }
}

export function createEvmRpc(ledger: EvmLedger): BackEnd {
  const { blocks, contracts, coin } = ledger;
  const { chainId, advisedGasPrice } = EVM_COINS[coin];
  // A transaction has no `gasUsed` until it is mined, so that field tells the two states apart.
  // The type guard lets `describeReceipt` read it as a bigint.
  const isMined = (transaction: EvmTransaction): transaction is EvmTransaction & { gasUsed: bigint } =>
    transaction.gasUsed !== undefined;
  const hashOf = (block: number) => `0x${blocks.hash(block)}`;

  // Runs a contract's code for `eth_call` and `eth_estimateGas`. Without `to`, or if no contract
  // has that address, the result is empty output and no extra gas, as for a plain payment. An
  // error from the contract becomes a `Failure` with the code for a revert, so a page can tell it
  // from bad parameters.
  function runCall({ from = zeroPadValue('0x', 20), to = '', value = '0x0', data = '0x' }: Record<string, string>) {
    const contract = to && contracts.get(getAddress(to));
    if (!contract) return { output: '0x', gas: 0 };
    try {
      return contract.call({ from: getAddress(from), value: BigInt(value), data });
    } catch (error) {
      throw new Failure(REVERTED, `execution reverted: ${(error as Error).message}`);
    }
  }

  function describeBlock(tag: unknown) {
    // A hex string selects a block by number: '0x10' is block 16. Other tags, such as 'latest',
    // select the newest block.
    const number = typeof tag === 'string' && tag.startsWith('0x') ? Number(tag) : blocks.height();
    // A block that doesn't exist yet is null, not an error: at height 12, '0x10' gives null.
    if (number > blocks.height()) return null;
    return {
      number: hex(number),
      hash: hashOf(number),
      parentHash: hashOf(number - 1),
      timestamp: hex(Math.floor(blocks.now() / 1000)),
      baseFeePerGas: hex(advisedGasPrice / 2n),
      gasLimit: hex(30_000_000),
      gasUsed: hex(0),
      difficulty: hex(0),
      nonce: '0x0000000000000000',
      extraData: '0x',
      miner: zeroPadValue('0x', 20),
      transactions: [],
    };
  }

  // A waiting transaction has all three fields, but as null. A mined one has index 0 whatever else
  // is in its block, which is why `describeReceipt` can give its own gas as the cumulative gas.
  const placeOf = (transaction: EvmTransaction) =>
    isMined(transaction)
      ? { blockNumber: hex(transaction.block), blockHash: hashOf(transaction.block), transactionIndex: '0x0' }
      : { blockNumber: null, blockHash: null, transactionIndex: null };

  function describeTransaction(id: string) {
    const found = ledger.find(id);
    if (!found) return null;
    const { from, to, value, data, nonce, gasPrice, gasLimit } = found;
    return {
      hash: found.id,
      from,
      to,
      input: data,
      type: '0x0',
      chainId: hex(chainId),
      ...placeOf(found),
      value: hex(value),
      nonce: hex(nonce),
      gasPrice: hex(gasPrice),
      gas: hex(gasLimit),
      v: '0x25',
      r: toBeHex(1, 32),
      s: toBeHex(1, 32),
    };
  }

  // Stays null while the transaction waits, even though `describeTransaction` already finds it.
  // Pages that poll for a receipt take the first one that isn't null as proof of mining.
  function describeReceipt(id: string) {
    const found = ledger.find(id);
    if (!found || !isMined(found)) return null;
    const gasUsed = hex(found.gasUsed);
    return {
      transactionHash: found.id,
      from: found.from,
      to: found.to,
      contractAddress: null,
      type: '0x0',
      gasUsed,
      cumulativeGasUsed: gasUsed,
      effectiveGasPrice: hex(found.gasPrice),
      ...placeOf(found),
      status: found.failed ? '0x0' : '0x1',
      logs: [],
      logsBloom: NO_LOGS,
    };
  }

  const calls: Record<string, (...params: never[]) => unknown> = {
    eth_chainId: () => hex(chainId),
    eth_blockNumber: () => hex(blocks.height()),
    eth_gasPrice: () => hex(advisedGasPrice),
    eth_maxPriorityFeePerGas: () => hex(advisedGasPrice / 2n),
    eth_getBalance: (address: string) => hex(ledger.account(address).balance),
    eth_getTransactionCount: (address: string, tag?: string) => {
      // The ledger's list is narrowed to transactions that this address sent, because payments it
      // receives don't use up its nonces. `getAddress` brings the parameter into checksum form for
      // the comparison.
      const isNext = (one: EvmTransaction) => !isMined(one) && one.from === getAddress(address);
      // With 'pending', waiting transactions count too, so that the next one gets a free nonce: an
      // account nonce of 5 and two waiting transactions give 0x7.
      const waiting = tag === 'pending' ? ledger.transactions(address).filter(isNext).length : 0;
      return hex(ledger.account(address).nonce + waiting);
    },
    // Pages only learn from this whether the address is a contract: the code is non-empty for a
    // contract and empty for any other address.
    eth_getCode: (address: string) => (contracts.has(getAddress(address)) ? '0x60' : '0x'),
    eth_getStorageAt: () => NOTHING,
    eth_getLogs: () => [],
    eth_syncing: () => false,
    eth_call: (transaction: Record<string, string>) => runCall(transaction).output,
    // The ledger's minimum for the data plus what the contract itself reports. If the call
    // reverts, `runCall` throws and the page gets the error instead of an estimate.
    eth_estimateGas: (transaction: Record<string, string>) =>
      hex(ledger.minGas(transaction.data ?? '0x') + BigInt(runCall(transaction).gas)),
    eth_getBlockByNumber: describeBlock,
    eth_getTransactionByHash: describeTransaction,
    eth_getTransactionReceipt: describeReceipt,
    web3_clientVersion: () => 'sandbox',
  };

  function answer({ id, method, params = [] }: { id: unknown; method: string; params?: never[] }): Json {
    // The method name comes from the page. Without the check for own properties, a name such as
    // 'toString' would find a function inherited from Object.
    const call = Object.hasOwn(calls, method) && calls[method];
    try {
      if (!call) throw new Failure(-32601, `the method ${method} does not exist/is not available`);
      return { jsonrpc: '2.0', id, result: call(...params) };
    } catch (error) {
      const code = error instanceof Failure ? error.code : -32602;
      // Only expected errors become replies. A TypeError is among them because ethers throws one
      // for an invalid address. Anything else is thrown on, so that a bug in the sandbox isn't
      // reported as a wrong parameter.
      if (!(error instanceof Failure || error instanceof Refusal || error instanceof TypeError)) throw error;
      return { jsonrpc: '2.0', id, error: { code, message: error.message } };
    }
  }

  // An array is a batch and gets an array of answers in the same order; one failed call doesn't
  // stop the others. Errors also have HTTP status 200, since they are part of the JSON.
  return {
    prefix: `/node/${coin.toLowerCase()}-rpc`,
    routes: {
      'POST /': ({ body }: SandboxRequest) =>
        new Reply(200, Array.isArray(body) ? body.map(answer) : answer(body as never)),
    },
  };
}
