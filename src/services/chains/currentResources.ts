/** The bandwidth and energy that the selected TRON account can still use, as they were last stored. */
import { openAccountsStore } from '@/wallet/accountsStore';

export const getBandwidth = (): string => openAccountsStore().freeze?.bandwidth?.amount || '0';
export const getEnergy = (): string => openAccountsStore().freeze?.energy?.amount || '0';
