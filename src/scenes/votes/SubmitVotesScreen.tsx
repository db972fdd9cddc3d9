/** A last look at the votes, or at the rewards to withdraw. */
import { ItemWrapper } from '@ui/sendSummary';
import { OPERATION } from '@wallet-sdk/coins';
import { ALIAS_ADDRESS_REWARDS, REWARDS_ADDRESS } from '@/config/tokens';
import { t } from '@/i18n/translator';
import { ChainService } from '@/services/chains/ChainService';
import { shortenString } from '@/utils/texts';
import { type ConfirmationProps, ConfirmOperation } from '../shared/ConfirmOperation';
import type { VotesPayload, WithdrawPayload } from '../shared/tronOperation';

export default function SubmitVotesScreen(props: ConfirmationProps<VotesPayload | WithdrawPayload>) {
  const { payload } = props;
  const { family, address, time } = payload;

  function submit(pin: string) {
    const service = new ChainService(family);
    if (payload.type === OPERATION.WITHDRAW) {
      return service.submitWithdraw(pin, { address, withdrawAmount: String(payload.withdrawAmount) });
    }
    const votes = payload.votesToSubmit.map(({ voteAddress, value }) => ({ [voteAddress]: value }));
    return service.submitVotes(pin, { address, votes });
  }

  return (
    <ConfirmOperation
      {...props}
      title={t('votes.voteDetail.title')}
      buttonText={t('votes.voteDetail.submitButton')}
      submit={submit}
    >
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
