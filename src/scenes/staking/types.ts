import type { ScreenProps } from '@/navigation/open';
import type { StakingToken } from '@/store/slices/staking';

/**
 * Properties of every step of a staking operation. The token and account stay the same until the last step, even if the
 * wallet's selection changes meanwhile.
 */
export interface StakingStepProps extends ScreenProps {
  token: StakingToken;
  address: string;
}
