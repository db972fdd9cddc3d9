/**
 * On the XRP Ledger an address becomes an account when it gets the ledger's reserve. It can't be sent less before. On TRON
 * any payment will do; until then nothing can be frozen for it.
 */
import type { CoinId } from '@wallet-sdk/coins';
import { XRP_RESERVED_BALANCE } from '@/config/constants';
import { sunToNumber } from '@/utils/amounts';
import { walletSdk } from '@/wallet/sdk';
import { fetchTronAccount } from '../api/tronIndexer';
import { ChainService } from './ChainService';

/** In XRP; "0" for what is an account already, as every address of the other chains is. */
export async function findOpeningAmount(family: CoinId, address: string): Promise<string> {
  if (await new ChainService(family).isAccountInitialized(address)) return '0';
  const { specific } = await walletSdk.getNetworkAccount(family, address);
  return sunToNumber(specific?.reserve_balance, 6);
}

export async function isOnTron(address: string): Promise<boolean> {
  const { balance, details } = await fetchTronAccount(address);
  return Boolean(details) || balance !== '0';
}

/** The catalogue tells the reserve of earlier years, in every language. */
export const withReserve = (text: string, amount: string) =>
  text.replaceAll(`${XRP_RESERVED_BALANCE} XRP`, `${amount} XRP`);
