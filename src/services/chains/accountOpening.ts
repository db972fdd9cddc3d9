/**
 * Finds out whether an address is already an account on its chain. On the XRP Ledger, the first payment to an address
 * has to be at least the ledger's reserve, otherwise the ledger refuses it. On TRON, the first payment may have any
 * amount, but TRX can't be frozen for the address before that payment.
 */
import type { CoinId } from '@wallet-sdk/coins';
import { XRP_RESERVED_BALANCE } from '@/config/constants';
import { sunToNumber } from '@/utils/amounts';
import { walletSdk } from '@/wallet/sdk';
import { fetchTronAccount } from '../api/tronIndexer';
import { ChainService } from './ChainService';

/**
 * Returns the minimum amount, in XRP, of the first payment to an address. Returns "0" if the address is an account
 * already, and on all chains other than the XRP Ledger.
 */
export async function findOpeningAmount(family: CoinId, address: string): Promise<string> {
  if (await new ChainService(family).isAccountInitialized(address)) return '0';
  const { specific } = await walletSdk.getNetworkAccount(family, address);
  return sunToNumber(specific?.reserve_balance, 6);
}

export async function isOnTron(address: string): Promise<boolean> {
  const { balance, details } = await fetchTronAccount(address);
  return Boolean(details) || balance !== '0';
}

/**
 * Translated texts still name the XRP account reserve of earlier years. Replaces that amount in a text with the current
 * reserve.
 */
export const withReserve = (text: string, amount: string) =>
  text.replaceAll(`${XRP_RESERVED_BALANCE} XRP`, `${amount} XRP`);
