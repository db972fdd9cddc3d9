import type { Openers } from '@/store/openers';
import type { StakingToken } from '@/store/slices/staking';
import type { StackProps } from '../scenes';

/** What the screens of staking hand on to one another. */
export interface StakingScreenProps extends StackProps {
  pinModal: Openers['pinModal'];
  transactionResultModal: (outcome: {
    total: number;
    totalFailed: number;
    onSuccessDismissAllModals: boolean;
    onClose: () => void;
  }) => void;
}

/** A step towards an operation: it stays with the token and the account that were shown when it was begun. */
export interface StakingStepProps extends StakingScreenProps {
  token: StakingToken;
  address: string;
}
