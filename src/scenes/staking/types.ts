import type { ScreenProps } from '@/navigation/open';
import type { StakingToken } from '@/store/slices/staking';

/** A step towards an operation: it stays with the token and the account that were shown when it was begun. */
export interface StakingStepProps extends ScreenProps {
  token: StakingToken;
  address: string;
}
