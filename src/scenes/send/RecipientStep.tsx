/** Second step of the send screen: recipient, memo and fee. */
import { FadeIn } from '@ui/feedback';
import { formatValue, LabeledTextInput } from '@ui/inputs';
import { Text } from '@ui/kit';
import { ErrorText, RetryErrorBox, TotalAmount } from '@ui/sendSummary';
import { LabeledToggle } from '@ui/toggles';
import { Spacing } from '@ui/tokens';
import { COIN } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { type RefObject, useRef } from 'react';
import { type ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { ALERT_TYPES, canSelectTxPriority, formatFeeValue, hasFee } from '@/services/chains/sendRules';
import { useAppSelector } from '@/store/store';
import { CRYPTO_PRECISION } from '@/utils/amounts';
import { validateId } from '@/utils/texts';
import { FeeSelector } from '../shared/fees/FeeSelector';
import { estimatedFeeOf, type FeeChoice } from '../shared/fees/feeChoice';
import { KeyboardContainer } from '../shared/KeyboardContainer';
import { MemoField } from '../shared/MemoField';
import { RecipientInput } from '../shared/recipient/RecipientInput';
import type { Send } from './sendFlow';
import { balanceProblem, isPayable, memoErrorOf, ownerOf, type SendState } from './sendState';

/**
 * `state` and `fees` are snapshots that the screen reads from two separate stores, and `send`
 * holds the actions that change them. All three must belong to the same send flow.
 */
interface Props {
  send: Send;
  state: SendState;
  fees: FeeChoice;
}

/**
 * Keeps no input of its own. What the user types, pastes, scans or toggles goes to `send`, and
 * comes back through `state` or `fees` in the next render.
 */
export function RecipientStep({ send, state, fees }: Props) {
  const { family, sender, selectedToken, amountToSend, contact, contacts, error, newContact, memoCode } = state;
  const { recipient } = send;
  const accounts = useAppSelector((root) => root.accounts.accounts);
  const page = useRef<ScrollView>(null);

  // The owner is looked up again in each render, so the name appears as soon as the address
  // matches one of the user's accounts or contacts, and the offer to save a contact disappears.
  const known = ownerOf(contact.address, accounts, contacts);
  // The fallback is also built while the address is still empty. `RecipientInput` gets null in
  // that case, so an empty field isn't shown as an unknown recipient.
  const displayedRecipient = known ?? { address: contact.address, name: t('recipient.unknown') };
  // Hides only the toggle for a new contact. The name field further down depends on `newContact`
  // alone, so it stays open if a check starts while the user is typing a name.
  const disableAddContact = state.checkingAccount || state.blockSend;
  // A whole number is used up to the limit of `CRYPTO_PRECISION`; a missing or fractional
  // precision becomes 6. A token with precision 0 keeps 0, because the test is for whole numbers
  // and not for truthy values.
  const precision = Number.isInteger(selectedToken.precision) ? Math.min(selectedToken.precision, CRYPTO_PRECISION) : 6;

  return (
    <KeyboardContainer
      // `SendScreen` already moves its content above the keyboard, together with the main button.
      android={{ enabled: false }}
      ios={{
        ref: page,
        // The name of a new contact and its error message are at the bottom of the page, so the page scrolls down to
        // them.
        onContentSizeChange: () => newContact && page.current?.scrollToEnd(),
        contentContainerStyle: styles.content,
      }}
    >
      {/* `TotalAmount` would otherwise stretch to fill the page. */}
      <View>
        <TotalAmount
          value={formatValue(amountToSend, true, 'float', precision)}
          token={selectedToken.abbr || selectedToken.name}
        />
      </View>
      <RecipientInput
        family={family}
        label={t('send.input.to')}
        placeholder={t('send.input.toPlaceholder')}
        value={contact.address ? displayedRecipient : null}
        accounts={accounts}
        contacts={contacts}
        onType={recipient.type}
        onChoose={recipient.choose}
        onPaste={recipient.paste}
        onScan={recipient.scan}
        onClear={recipient.clear}
        testID="send-to-text-input"
      >
        {validateId(contact.address, sender) && <ErrorText role="alert">{t('send.step1.error.sameAddress')}</ErrorText>}
      </RecipientInput>
      <MemoField
        family={family}
        texts="send.step2"
        value={memoCode}
        memoError={memoErrorOf(state)}
        onChange={send.onChangeMemo}
        onHandleClickInfo={() => send.showAlert(ALERT_TYPES.MEMO)}
        testID="send-memo-input"
        style={styles.memo}
      />
      <Fee page={page} send={send} state={state} fees={fees} />
      {!known && !disableAddContact && (
        <LabeledToggle
          label={t('send.step1.switch.label')}
          value={newContact}
          onSyncPress={recipient.toggleContact}
          testID="contact-send-toggle"
        />
      )}
      {newContact && (
        <FadeIn>
          <LabeledTextInput
            autoFocus
            label={t('send.step1.newContact.inputName')}
            value={contact.name}
            onChangeText={recipient.changeName}
            returnKeyType="done"
            returnKeyLabel="SAVE"
            submitBehavior={error.name ? 'submit' : 'blurAndSubmit'}
            onSubmitEditing={recipient.saveContact}
            testID="send-contact-name-input"
          />
          {error.name ? <ErrorText role="alert">{error.name}</ErrorText> : null}
        </FadeIn>
      )}
    </KeyboardContainer>
  );
}

/** Lets the user choose a fee on chains that offer several, and shows an error if the balance doesn't cover the fee. */
function Fee({ page, send, state, fees }: Props & { page: RefObject<ScrollView | null> }) {
  // The asset being sent and the token that pays the fee can differ. `FeeSelector` needs the id of
  // the first, whereas amounts of the fee are formatted with the precision and abbreviation of the
  // second.
  const { family, selectedToken, feeToken } = state;
  const { feeOptions, txPriority, loadingFee, errorMessage } = fees;
  // Decides who reports a failed fee calculation: where the user can choose, `FeeSelector` gets
  // the error message along with the other fields of `fees`, and elsewhere the retry box at the
  // end is shown.
  const canChoose = canSelectTxPriority(family);
  const estimatedFee = estimatedFeeOf(fees);
  const inCoin = (fee: string) => formatFeeValue(family, fee, feeToken.precision, feeToken.abbr);
  // An estimate of 0 normally means that there is no usable fee yet, so nothing is reported about
  // the balance. TRX is the exception, where 0 counts as a known fee. For example, "0" on another
  // chain gives false, "0.5" gives true, and on TRX both give true. While a fee is loading, the
  // result is false on every chain.
  const isKnown = !loadingFee && (family === COIN.TRX || new BigNumber(estimatedFee).gt(0));
  // Names the required fee in the fee token, so that the user sees which balance is too low and by
  // what fee.
  const tooLow = t('send.step2.notEnoughBalance', { estimatedFee: inCoin(estimatedFee) });
  // Stays false while the fee is unknown or the transfer can be paid, so the user sees no
  // premature error. The order matters: an unknown fee must be ruled out before the question
  // whether it can be paid makes sense.
  const problem = isKnown && !isPayable(state, fees) && balanceProblem(state, feeToken, tooLow);
  // Props named after `{...fees}` replace fields of the same name, so they have to stay behind the
  // spread. Where the chain has a fee but no choice, the fee is shown above the problem, taken
  // from the first option, or as 0 if there are no options yet. The retry box waits until loading
  // has ended, so an old error doesn't remain visible during a new attempt.
  return (
    <>
      {canChoose && (
        <FeeSelector
          {...fees}
          page={page}
          options={feeOptions}
          selected={txPriority}
          family={family}
          assetId={selectedToken.id}
          feeToken={feeToken}
          disabled={loadingFee}
          onChangePriority={send.fees.choose}
          onChangeCustomInputs={send.fees.typeCustomFee}
          onRetryCalcFee={send.fees.retry}
        />
      )}
      {problem && (
        <View style={styles.notEnough}>
          {hasFee(family) && !canChoose && (
            <Text size="xsmall">{`${t('send.feeSelector.feeValue')} ≃ ${inCoin(feeOptions[0]?.estimatedFee ?? '0')}`}</Text>
          )}
          <Text role="alert" size="xsmall" lineHeight={18} color="common.errorText">
            {problem}
          </Text>
        </View>
      )}
      {!canChoose && errorMessage && !loadingFee ? (
        <RetryErrorBox message={errorMessage} onPress={send.fees.retry} />
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: Spacing.medium, paddingBottom: Spacing.medium },
  memo: { marginTop: Spacing.medium },
  notEnough: { marginTop: Spacing.medium, gap: 4 },
});
