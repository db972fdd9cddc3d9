/** The fee of a swap when it is paid in ZEL. */
import { SWAP_FEE_TOKEN } from '@/config/tokens';
import { statusStore } from '@/wallet/status/statusStore';

export interface ZelFee {
  amount: string;
  /** Who pays it. */
  from: string;
}

/** The exchange hands it over before the deposit. */
export function zelFeeTransfer({ amount, from }: ZelFee) {
  const { id, abbr, precision, family } = SWAP_FEE_TOKEN;
  const token = { id, name: abbr, abbr, amount, precision, value: amount, isTRC20: true };
  return { from, to: statusStore.getSwapDepositAddressByNetwork(family).address ?? '', token };
}
