/** Third step of the send screen: shows the transfer exactly as it will be signed. */
import { CVIcon, HorizontalSpacer, Row, Text } from '@ui/kit';
import { DetailsTokenSection, ItemWrapper, WholeAddress } from '@ui/sendSummary';
import { Spacing } from '@ui/tokens';
import type { CoinId } from '@wallet-sdk/coins';
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { useAppSelector } from '@/store/store';
import type { SendContract } from '@/store/transactionStore';
import { shortenString } from '@/utils/texts';
import type { Contact2 } from '@/wallet/contactsStore';
import { calculateReceived, type FeeToken, ownerOf } from './sendState';

/**
 * The label is passed in because the contract holds only the chosen priority, not its text.
 */
interface Props {
  family: CoinId;
  contacts: readonly Contact2[];
  /** The transfer to confirm. */
  contract: SendContract;
  feeToken: FeeToken;
  selectedFeeLabel: string;
  /** When the user opened the send screen, as a text. */
  time: string;
}

/**
 * Amount, fee, memo and addresses are taken from the contract rather than from the input fields.
 * Anything added here should come from there too, or the summary could differ from what gets
 * signed.
 */
export function SendSummary({ family, contacts, contract, feeToken, selectedFeeLabel, time }: Props) {
  const accounts = useAppSelector((state) => state.accounts.accounts);
  const { from, to, tokens, estimatedFee, txPriority, customFee, memoCode } = contract;
  // Only the first token is shown. The list must not be empty, because the amount is read from it
  // without a check.
  const [token] = tokens;
  // Undefined if the address belongs to neither an account nor a contact of the user. Only the
  // name is left out then.
  const receiver = ownerOf(to.address, accounts, contacts);
  // Both values come from one calculation, so the warning about sending the maximum and the
  // received amount fit together. The details get `willReceive` as well as the amount in the
  // contract.
  const { tryToSendMax, willReceive } = calculateReceived(contract, feeToken);
  // The sender and the memo are shortened, but the recipient's address isn't, as the user has to
  // compare it in full before confirming. An empty memo gets no row.
  return (
    <ScrollView tabIndex={0} contentContainerStyle={styles.content}>
      <ItemWrapper label={t('submitTransaction.dic.ownerAddress')}>
        <Party icon="transfer-up">
          <Text size="xsmall" color="components.itemWrapper.textColor">
            {shortenString(from.address)}
          </Text>
        </Party>
      </ItemWrapper>
      <ItemWrapper label={t('submitTransaction.dic.toAddress')}>
        <Party icon="transfer-down">
          <View style={styles.receiver}>
            {receiver && (
              <Text size="smaller" numberOfLines={1}>
                {receiver.name}
              </Text>
            )}
            <WholeAddress address={to.address} />
          </View>
        </Party>
      </ItemWrapper>
      {memoCode ? <ItemWrapper label={t('send.step2.memo')} value={shortenString(memoCode)} /> : null}
      <DetailsTokenSection
        family={family}
        amount={token.amount}
        willReceive={willReceive}
        tryToSendMax={tryToSendMax}
        token={token}
        feeToken={feeToken}
        selectedFee={txPriority}
        selectedFeeLabel={selectedFeeLabel}
        estimatedFee={estimatedFee}
        customFee={customFee}
      />
      {tryToSendMax && (
        <Text align="center" size="xsmall" color="common.warningText" marginTop="small">
          {t('send.details.sendMax')}
        </Text>
      )}
      <View style={styles.title}>
        <Text role="heading">{t('submitTransaction.transactionDetailSection.title')}</Text>
      </View>
      <ItemWrapper label={t('send.details.date')} value={time} />
      <ItemWrapper label={t('send.details.transactionType')} value={t('submitTransaction.transfer')} />
    </ScrollView>
  );
}

/**
 * Puts the icon at the end of the row, after whatever describes the sender or recipient.
 */
const Party = ({ icon, children }: { icon: 'transfer-up' | 'transfer-down'; children: ReactNode }) => (
  <Row align="center" style={styles.party}>
    {children}
    <HorizontalSpacer />
    <CVIcon name={icon} size={16} color="components.itemWrapper.iconColor" />
  </Row>
);

/**
 * React Native doesn't shrink items by default. `party` and `receiver` both need `flexShrink`, or
 * a long name or address could push the icon out of the row. `flexGrow` lets the content fill the
 * page if it is short.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1, padding: Spacing.medium },
  /** A long contact name is truncated. The address is always shown in full. */
  party: { flexShrink: 1 },
  receiver: { flexShrink: 1, gap: 4 },
  title: { marginTop: 18, marginBottom: 10 },
});
