/**
 * Finds out whether an account exists on its chain. An address on the XRP Ledger becomes an account when it receives
 * the ledger's reserve, and the ledger refuses a lower first payment. On TRON, the first payment may have any amount.
 * Before that, nobody can freeze TRX for the address.
 */
import type { CoinId } from '@wallet-sdk/coins';
import { XRP_RESERVED_BALANCE } from '@/config/constants';
import { sunToNumber } from '@/utils/amounts';
import { walletSdk } from '@/wallet/sdk';
import { fetchTronAccount } from '../api/tronIndexer';
import { ChainService } from './ChainService';

/**
 * Returns the lowest amount in XRP that a first payment to the address must have. Returns "0" if the account exists
 * already. Addresses on all other chains need no first payment.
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
 * Replaces the reserve in a translated text with the current one. The texts of all languages still contain the reserve
 * of earlier years.
 */
export const withReserve = (text: string, amount: string) =>
  text.replaceAll(`${XRP_RESERVED_BALANCE} XRP`, `${amount} XRP`);
