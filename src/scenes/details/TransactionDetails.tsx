/** Details of one transaction of the current account, with a button to speed up a pending transfer. */
import { FadeIn } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import type { IconName } from '@ui/icons/CVIcon';
import { Container, CVIcon, Empty, Row, Text } from '@ui/kit';
import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { open, type ScreenProps } from '@/navigation/open';
import { showToast } from '@/platform/toast';
import {
  getTransalationStatus,
  parseTransactionBadgeIcon,
  parseTransactionColors,
  splitStatus,
  type TransactionDetail,
} from '@/services/chains/transactionWords';
import { TransactionStatus } from '@/services/chains/types';
import { onOpenLinkOnBrowser } from '@/store/openers';
import { load } from '@/store/slices/transactionDetails';
import { syncTransactions } from '@/store/slices/transactions';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { type ContactDraft, saveContact } from '@/wallet/saveContact';
import { AddressActionsCard } from '../shared/AddressActionsCard';
import { DetailLines } from './DetailLines';
import { SpeedUpButton } from './SpeedUpButton';
import { copy, TransactionAmount, TransactionStatusBadge, TransactionTypeBadge } from './sections';
import { canSpeedUp } from './speedUp';

interface Props extends ScreenProps {
  /** The transaction's hash. If a swap's transaction has no hash yet, the id of the swap. */
  id: string;
}

/**
 * The transaction comes from the store and not from the props: the screen gets just an id, asks
 * the store to load it, and shows the empty state until the loaded transaction has that id. The
 * card with address actions stays mounted in both cases and is controlled by the selected address.
 */
export default function TransactionDetails({ id, goBack }: Props) {
  const dispatch = useAppDispatch();
  const { transaction } = useAppSelector((state) => state.transactionDetails);
  const transactions = useAppSelector((state) => state.transactions.transactions);
  const account = useAppSelector((state) => state.assetControl);
  const { family } = account;
  // Reloads the transaction whenever the list changes: a pending one may be confirmed while the user looks at it.
  useLayoutEffect(() => {
    // An id that is not in the list is not loaded. A layout effect runs before the screen is
    // painted, so a load that finishes synchronously replaces the previous transaction without a
    // visible flash of the empty state.
    if (transactions.some((row) => row.id === id)) dispatch(load(id));
  }, [dispatch, id, transactions]);
  // Everything below uses this value instead of the one from the store, which may still belong to
  // another transaction.
  const found = isFound(transaction, id) ? transaction : null;
  const isWaiting = found?.status === TransactionStatus.UNCONFIRMED;
  // An effect event reads the latest family and address without being a dependency, so a change of
  // account alone doesn't start a synchronization.
  const refreshHistory = useEffectEvent(() => {
    if (account.currentAddress) void dispatch(syncTransactions(family, account.currentAddress));
  });
  // Depends on the flag and not on the transaction. A synchronization can change the list, which
  // reloads the transaction; with the transaction as a dependency, each reload could start the
  // next synchronization. As it is, one starts when a pending transaction is first shown, and
  // again only if the flag has been false in between.
  useEffect(() => {
    if (isWaiting) refreshHistory();
  }, [isWaiting]);
  // The full address that the user tapped. It also serves as the visibility of the card: null
  // means closed.
  const [selectedAddress, setSelectedAddress] = useState<string | null>(null);

  // Handles the rejection here, so callers can ignore the promise. A failure is logged without
  // telling the user.
  const openLink = (url: string) =>
    onOpenLinkOnBrowser(url, true, false).catch((error) => logError('pe_open_explore_error', error));
  const closeActions = () => setSelectedAddress(null);

  // Closes the card first, so that it doesn't remain open when the user comes back from the
  // contact form.
  function addContact(address: string) {
    closeActions();
    open('addressbook.addcontact', { type: 'EDIT', address, family, onSubmit: nameAddress });
  }
  function copyAddress(address: string) {
    closeActions();
    void copy(address, t('transactionDetail.publicKey'));
  }

  return (
    <Container>
      <NavigationHeader title={t('transactionDetail.title')} onBack={goBack} />
      {found ? (
        <>
          <ScrollView contentContainerStyle={styles.content}>
            <Head detail={found} />
            <FadeIn>
              <DetailLines detail={found} family={family} onAddressPress={setSelectedAddress} openLink={openLink} />
            </FadeIn>
          </ScrollView>
          {canSpeedUp(found, account) && <SpeedUpButton detail={found} />}
        </>
      ) : (
        <Empty text={t('transactionDetails.error.notFound')} imgWidth={100} imgHeight={100} />
      )}
      <AddressActionsCard
        visible={selectedAddress !== null}
        onClose={closeActions}
        actions={{
          // The card exists even while no address is selected, so both actions check for null
          // before they use the address.
          add: () => selectedAddress && addContact(selectedAddress),
          copy: () => selectedAddress && copyAddress(selectedAddress),
        }}
      />
    </Container>
  );
}

/**
 * Returns whether the requested transaction is loaded. Until then, the state still contains the transaction that was
 * opened before.
 */
const isFound = (shown: Partial<TransactionDetail>, id: string): shown is TransactionDetail => shown.id === id;

/**
 * Lives outside the component because it needs nothing but the contact. The error ends here: the
 * form's callback resolves even if saving failed, and the toast tells the user.
 */
const nameAddress = (contact: ContactDraft) =>
  saveContact(contact).catch((error) => {
    logError('cv_add_contact_error', error);
    showToast(t('settings.addressBook.syncError'));
  });

function Head({ detail }: { detail: TransactionDetail }) {
  const { showAmount, amountText, displayAmount, tokenName, iconName, badgeColor, displayType, swap } = detail;
  // For a swap, the colour and icon of the badge follow the status of the swap, which can differ
  // from that of its transaction.
  const status = swap?.status ?? detail.status;
  // The translated status can carry advice for the user. The short part stands beside the badge,
  // and the advice gets its own selectable paragraph, which is left out if it is empty.
  const { status: statusText, advice } = splitStatus(getTransalationStatus(detail));
  return (
    <>
      {showAmount && amountText && displayAmount ? (
        <TransactionAmount amountText={amountText} displayAmount={displayAmount} tokenName={tokenName} />
      ) : null}
      <Row align="center" justify="space-between" style={styles.head}>
        <Row align="center" style={styles.gap}>
          <CVIcon
            name={iconName as IconName}
            size={iconName.startsWith('transfer-angle') ? 26 : 20}
            color="transactionDetails.header.icon"
          />
          <TransactionTypeBadge badgeColor={badgeColor} type={displayType} testID="transaction-detail-badge-type" />
        </Row>
        <Row align="center" style={styles.gap}>
          <Text size="xsmall" color="transactionDetails.header.status" testID="transaction-detail-status">
            {statusText}
          </Text>
          <TransactionStatusBadge
            badgeStatusColor={parseTransactionColors(status)}
            badgeIconName={parseTransactionBadgeIcon(status)}
          />
        </Row>
      </Row>
      {advice !== '' && (
        <Text selectable size="xsmall" lineHeight={18} color="transactionDetails.header.status" style={styles.advice}>
          {advice}
        </Text>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: 16, paddingBottom: 24 },
  head: { marginTop: 12, marginBottom: 20, gap: 8 },
  advice: { marginBottom: 20 },
  gap: { gap: 8 },
});
