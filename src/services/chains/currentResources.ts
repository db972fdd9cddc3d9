/** What the selected TRON account can still use today, as it was last stored. */
import { openAccountsStore } from '@/wallet/accountsStore';

export const getBandwidth = (): string => openAccountsStore().freeze?.bandwidth?.amount || '0';
export const getEnergy = (): string => openAccountsStore().freeze?.energy?.amount || '0';
