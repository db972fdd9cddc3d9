/** The fee of a swap if the user pays it in ZEL. */
import { SWAP_FEE_TOKEN } from '@/config/tokens';
import { statusStore } from '@/wallet/status/statusStore';

export interface ZelFee {
  amount: string;
  /** The address that pays the fee. */
  from: string;
}

/** Returns the transfer that pays the fee. The exchange broadcasts it before the user's deposit. */
export function zelFeeTransfer({ amount, from }: ZelFee) {
  const { id, abbr, precision, family } = SWAP_FEE_TOKEN;
  const token = { id, name: abbr, abbr, amount, precision, value: amount, isTRC20: true };
  return { from, to: statusStore.getSwapDepositAddressByNetwork(family).address ?? '', token };
}
