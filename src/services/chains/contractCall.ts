/** Calls of contracts on TRON, by the wallet's own accounts. */
import { COIN, type ContractParameter } from '@wallet-sdk';
import { FEE_LIMIT_TRON } from '@/config/constants';
import { walletSdk } from '@/wallet/sdk';
import { buildAndHandOver } from './handOver';
import { pendingRecord } from './pending';
import { type Transaction, TransactionType } from './types';

interface ContractCall {
  from: string;
  contract: string;
  /** Such as "approve(address,uint256)". */
  method: string;
  parameters?: ContractParameter[];
  /** What the history says of it, where it is more than a call. */
  record?: Partial<Transaction>;
}

export const callContract = (pin: string, { from, contract, method, parameters = [], record }: ContractCall) =>
  buildAndHandOver(
    pin,
    { family: COIN.TRX, address: from },
    () => walletSdk.triggerContract(COIN.TRX, from, contract, method, parameters, { feeLimit: FEE_LIMIT_TRON }),
    (hash) =>
      pendingRecord({
        ...{ hash, family: COIN.TRX, assetId: String(COIN.TRX), assetName: 'TRX', amount: 0 },
        ...{ type: TransactionType.SMART_CONTRACT, fromAddress: from, toAddress: contract },
        smartContract: { result: null, internalTransactions: null, functionCalled: method, params: [] },
        trx: { freeze: null, bandwidth: 0, energyUsed: 0, trxBurned: 0 },
        ...record,
      }),
  );
