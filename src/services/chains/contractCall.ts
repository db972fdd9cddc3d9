/** Calls of contracts by the wallet's own accounts. */
import { COIN, type ContractParameter } from '@wallet-sdk';
import { BigNumber } from 'bignumber.js';
import { FEE_LIMIT_TRON } from '@/config/constants';
import { walletSdk } from '@/wallet/sdk';
import { buildAndHandOver } from './handOver';
import { NO_COSTS, pendingGas, pendingRecord } from './pending';
import { type Transaction, TransactionType } from './types';

interface ContractCall {
  from: string;
  contract: string;
  /** Such as "approve(address,uint256)". */
  method: string;
  parameters?: ContractParameter[];
  /** Nothing goes out that the contract refuses. */
  isTried?: boolean;
  /** What the history says of it, where it is more than a call. */
  record?: Partial<Transaction>;
}

export const callContract = (pin: string, { from, contract, method, parameters = [], isTried, record }: ContractCall) =>
  buildAndHandOver(
    pin,
    { family: COIN.TRX, address: from },
    () =>
      walletSdk.triggerContract(COIN.TRX, from, contract, method, parameters, { feeLimit: FEE_LIMIT_TRON, isTried }),
    (hash) =>
      pendingRecord({
        ...{ hash, family: COIN.TRX, assetId: String(COIN.TRX), assetName: 'TRX', amount: 0 },
        ...{ type: TransactionType.SMART_CONTRACT, fromAddress: from, toAddress: contract },
        smartContract: { result: null, internalTransactions: null, functionCalled: method, params: [] },
        trx: NO_COSTS,
        ...record,
      }),
  );

export interface EthereumCall {
  from: string;
  to: string;
  wei: bigint;
  /** Hexadecimal, or empty: then it is a mere transfer. */
  data: string;
  /** Wei for a unit of gas. */
  gasPrice: string;
  gasLimit: string;
}

/** What a web page wants done on Ethereum. */
export const callEthereum = (pin: string, { from, to, wei, data, ...gas }: EthereumCall) =>
  buildAndHandOver(
    pin,
    { family: COIN.ETH, address: from },
    () => walletSdk.triggerContract(COIN.ETH, from, to, '', [], { callValue: String(wei), contractData: data, ...gas }),
    (hash, signed) =>
      pendingRecord({
        ...{ hash, family: COIN.ETH, assetId: String(COIN.ETH), assetName: 'ETH', fromAddress: from, toAddress: to },
        amount: Number(new BigNumber(String(wei)).shiftedBy(-18)),
        type: data ? TransactionType.SMART_CONTRACT : TransactionType.TRANSFER,
        eth: pendingGas(signed),
      }),
  );
