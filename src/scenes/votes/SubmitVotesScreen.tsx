/** Shows the votes that are about to be sent, or the rewards to withdraw, and asks the user to confirm. */
import { ItemWrapper } from '@ui/sendSummary';
import { OPERATION } from '@wallet-sdk/coins';
import { ALIAS_ADDRESS_REWARDS, REWARDS_ADDRESS } from '@/config/tokens';
import { t } from '@/i18n/translator';
import { shortenString } from '@/utils/texts';
import { type ConfirmationProps, ConfirmOperation } from '../shared/ConfirmOperation';
import type { VotesPayload, WithdrawPayload } from '../shared/tronOperation';

/**
 * The rows are passed as children to `ConfirmOperation`, which also receives all props. A
 * withdrawal shows its amount; any other payload shows one row per representative, keyed by
 * `voteAddress`, and then the total. That total is displayed as given and not summed here, so the
 * caller must keep it in step with the list.
 */
export default function SubmitVotesScreen(props: ConfirmationProps<VotesPayload | WithdrawPayload>) {
  const { payload } = props;
  // Both kinds of payload have these two fields. The others exist in one kind only, so they are
  // read after `type` has been checked.
  const { address, time } = payload;
  return (
    <ConfirmOperation {...props} title={t('votes.voteDetail.title')} buttonText={t('votes.voteDetail.submitButton')}>
      <ItemWrapper
        label={t('votes.voteDetail.from')}
        value={address === REWARDS_ADDRESS ? ALIAS_ADDRESS_REWARDS : shortenString(address)}
      />
      {payload.type === OPERATION.WITHDRAW ? (
        <ItemWrapper label={t('votes.voteDetail.amount')} value={payload.withdrawAmount} />
      ) : (
        <>
          {payload.votesToSubmit.map(({ voteAddress, name, value }) => (
            <ItemWrapper key={voteAddress} label={t('votes.voteDetail.votesOn', { srName: name })} value={value} />
          ))}
          <ItemWrapper label={t('votes.voteDetail.totalVotes')} value={payload.totalVotes} />
        </>
      )}
      <ItemWrapper label={t('votes.voteDetail.time')} value={time} />
    </ConfirmOperation>
  );
}
