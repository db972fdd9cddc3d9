/** Shows what is about to be frozen or unfrozen, and asks the user to confirm. */
import { ItemWrapper, WholeAddress } from '@ui/sendSummary';
import { OPERATION, RESOURCE } from '@wallet-sdk/coins';
import { t } from '@/i18n/translator';
import { shortenString } from '@/utils/texts';
import { type ConfirmationProps, ConfirmOperation } from '../shared/ConfirmOperation';
import type { FreezePayload } from '../shared/tronOperation';

/**
 * Hands all its props on to `ConfirmOperation` and adds only texts and rows, so the payload
 * summarised here is the same one that component receives.
 */
export default function SubmitFreezeScreen(props: ConfirmationProps<FreezePayload>) {
  // Two fields are optional and their rows disappear without them: an unfreeze has no `duration`,
  // and `delegateTo` is missing or null when the resource belongs to the account itself.
  const { type, address, amount, duration, delegateTo, resource, time } = props.payload;
  // There are only two sets of texts: a type other than FREEZE is shown as an unfreeze, just as a
  // resource other than BANDWIDTH is shown as energy.
  const isFreeze = type === OPERATION.FREEZE;
  return (
    <ConfirmOperation
      {...props}
      title={t(isFreeze ? 'freeze.detail.freezeTitle' : 'freeze.detail.unfreezeTitle')}
      buttonText={t('freeze.detail.submitButton')}
    >
      <ItemWrapper label={t('freeze.detail.from')} value={shortenString(address)} />
      <ItemWrapper label={t(isFreeze ? 'freeze.detail.totalFreeze' : 'freeze.detail.totalUnfreeze')} value={amount} />
      {duration && <ItemWrapper label={t('freeze.detail.duration')} value={duration} />}
      {delegateTo && (
        <ItemWrapper label={t('freeze.detail.to')}>
          <WholeAddress address={delegateTo} />
        </ItemWrapper>
      )}
      <ItemWrapper
        label={t('freeze.detail.transactionType')}
        value={t(isFreeze ? 'freeze.title' : 'freeze.unfreeze.title')}
      />
      <ItemWrapper
        label={t('freeze.detail.resource')}
        value={t(resource === RESOURCE.BANDWIDTH ? 'freeze.bandwidth' : 'freeze.energy')}
      />
      <ItemWrapper label={t('freeze.detail.time')} value={time} />
    </ConfirmOperation>
  );
}
