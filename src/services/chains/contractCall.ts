/** Calls contracts from the wallet's accounts. */
import { COIN, type ContractParameter } from '@wallet-sdk';
import { BigNumber } from 'bignumber.js';
import { FEE_LIMIT_TRON } from '@/config/constants';
import { walletSdk } from '@/wallet/sdk';
import { buildAndBroadcast } from './broadcast';
import { NO_COSTS, pendingGas, pendingRecord } from './pending';
import { type Transaction, TransactionType } from './types';

interface ContractCall {
  from: string;
  contract: string;
  /** The method's signature, such as "approve(address,uint256)". */
  method: string;
  parameters?: ContractParameter[];
  /** True to have the node simulate the call first. If the contract refuses it there, nothing is sent. */
  isSimulated?: boolean;
  /** Fields of the history record that differ from those of an ordinary contract call. */
  record?: Partial<Transaction>;
}

export const callContract = (
  pin: string,
  { from, contract, method, parameters = [], isSimulated, record }: ContractCall,
) =>
  buildAndBroadcast(
    pin,
    { family: COIN.TRX, address: from },
    () =>
      walletSdk.triggerContract(COIN.TRX, from, contract, method, parameters, {
        feeLimit: FEE_LIMIT_TRON,
        isSimulated,
      }),
    (hash) =>
      pendingRecord({
        hash,
        family: COIN.TRX,
        assetId: String(COIN.TRX),
        assetName: 'TRX',
        amount: 0,
        type: TransactionType.SMART_CONTRACT,
        fromAddress: from,
        toAddress: contract,
        smartContract: { result: null, internalTransactions: null, functionCalled: method, params: [] },
        trx: NO_COSTS,
        ...record,
      }),
  );

export interface EthereumCall {
  from: string;
  to: string;
  wei: bigint;
  /** Hexadecimal. Empty for a plain transfer of ETH. */
  data: string;
  /** In wei per unit of gas. */
  gasPrice: string;
  gasLimit: string;
}

/** Sends a transaction on Ethereum that a web page in the wallet's browser asked for. */
export const callEthereum = (pin: string, { from, to, wei, data, ...gas }: EthereumCall) =>
  buildAndBroadcast(
    pin,
    { family: COIN.ETH, address: from },
    () => walletSdk.triggerContract(COIN.ETH, from, to, '', [], { callValue: String(wei), contractData: data, ...gas }),
    (hash, signed) =>
      pendingRecord({
        hash,
        family: COIN.ETH,
        assetId: String(COIN.ETH),
        assetName: 'ETH',
        fromAddress: from,
        toAddress: to,
        amount: Number(new BigNumber(String(wei)).shiftedBy(-18)),
        type: data ? TransactionType.SMART_CONTRACT : TransactionType.TRANSFER,
        eth: pendingGas(signed),
      }),
  );
