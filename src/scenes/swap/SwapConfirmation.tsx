/**
 * Shows a swap before it is signed: the amounts, the receiving address, the fees and the rate. Submits the swap when
 * the user confirms it.
 */
import { ButtonSelector } from '@ui/amountEntry';
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { Container, CVIcon, Row, Text } from '@ui/kit';
import { ItemWrapper, WholeAddress } from '@ui/sendSummary';
import { exactAmount } from '@ui/sendSummary/feeItems';
import { Spacing } from '@ui/tokens';
import { COIN } from '@wallet-sdk/coins';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { FEES_PRIORITY, type FeePriority } from '@/config/constants';
import { logError } from '@/config/logging';
import { SWAP_FEE_TOKEN } from '@/config/tokens';
import { t } from '@/i18n/translator';
import { push, type ScreenProps } from '@/navigation/open';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { useVisibility } from '@/platform/navigation/useVisibility';
import { useConstant } from '@/platform/useConstant';
import {
  ALERT_TYPES,
  type AlertType,
  canSelectTxPriority,
  needMemoInput,
  validateMemo,
} from '@/services/chains/sendRules';
import { cutAmount, getSwapBaseQuoteInfo, getYouGetAmount, isRuxZel, type SwapForm } from '@/services/swap/arithmetic';
import { calculateQuotation, SwapChecks } from '@/services/swap/swapChecks';
import { fetchSwapPrices, removeManualSubscribeFetchkeyPairs } from '@/store/slices/swap';
import { store, useAppDispatch, useAppSelector } from '@/store/store';
import { formatNumber } from '@/utils/amounts';
import { AddressAlert } from '../shared/AddressAlert';
import { ButtonBadge } from '../shared/ButtonBadge';
import { KeyboardContainer } from '../shared/KeyboardContainer';
import { MemoField } from '../shared/MemoField';
import { AddressInputWithOptions } from '../shared/recipient/AddressInputWithOptions';
import { useAccountCheck } from '../shared/useAccountCheck';
import { ChainMark, SwapAmountText } from './SwapAmountCard';
import { SwapFacts } from './SwapFacts';
import { createSwap } from './swapFlow';
import { findProblem } from './swapProblem';
import type { Offer } from './swapRun';

export interface SwapConfirmationProps extends ScreenProps {
  /**
   * The amount as the user entered it. What is left of it as the deposit is calculated below from
   * the network fee.
   */
  youPay: SwapForm;
  /**
   * Its `amount` is the estimate of the previous screen. It is shown only while price and deposit
   * are unchanged, and the submitted offer gets the current amount instead.
   */
  youGet: SwapForm;
  /** Tickers of the asset paid and the asset received. */
  base: string;
  quote: string;
  /** Price with which the amounts in `youPay` and `youGet` were calculated on the previous screen. */
  price: string | number;
}

/**
 * The labels are translation keys. They are translated while rendering, not here.
 */
const SPEEDS = [
  { value: FEES_PRIORITY.STANDARD, label: 'swap.confirmation.regular' },
  { value: FEES_PRIORITY.HIGH, label: 'swap.confirmation.priority' },
] as const;

/**
 * Brings together three sources: prices and network fee from the store, the progress, memo and
 * exchange fee from `swapping`, and the check of the receiving account. They meet in `isReady`,
 * which decides whether the user can confirm, and in the offer that `confirm` hands to `swapping`.
 */
export default function SwapConfirmation(props: SwapConfirmationProps) {
  const { componentId, youPay, base, quote, goBack } = props;
  const { selectedAsset: paid } = youPay;
  const { selectedAsset: received } = props.youGet;
  const receivedFamily = received.family;
  const dispatch = useAppDispatch();
  const { prices, networkFee, feeLevels, isLoadingNetworkFee, isLoadingVipTier, ...swap } = useAppSelector(
    (state) => state.swap,
  );
  const { contact } = useAppSelector((state) => state.addressbook);
  // Read once instead of being subscribed to, so the swap keeps the account with which this screen
  // was opened even if the current account changes meanwhile. The same value goes into the swap,
  // the cost check and the offer.
  const sender = useConstant(() => store.getState().assetControl.currentAddress ?? '');
  const quoteAccounts = useConstant(() => SwapChecks.getAccountsByFamily(props.youGet));
  // In this kind of swap, the sending account also receives. The screen then shows that address as
  // text instead of offering an input.
  const isContractSwap = isRuxZel(base, quote);

  // --- The amount received ---

  const isFirstPrice = String(prices.price) === String(props.price);
  // Can differ from the amount entered, because the network fee is taken into account. The
  // received amount and the rate are based on this value.
  const deposit = SwapChecks.getDeposit(youPay, networkFee);
  // While price and deposit are those of the previous screen, its amount is kept, so the user sees
  // no jump between the screens. Otherwise the amount is calculated again from the current price
  // and tiers. The prices are compared as text: the number 0.5 equals '0.5', but '0.50' would
  // count as a new price. Both branches cut the result to the precision of the asset received.
  const youGetAmount =
    isFirstPrice && deposit.eq(youPay.amount)
      ? cutAmount(props.youGet.amount, received.precision)
      : cutAmount(getYouGetAmount(deposit, prices.price, prices.providerTiers), received.precision);
  // Calculated from the amount shown and not copied from the price, so the rate at the bottom of
  // the screen agrees with the amount at the top.
  const quotation = calculateQuotation(youGetAmount, deposit, received.precision);
  // Empty until the address book has a contact with an address. The address input below has no
  // change handler here, so this value is how its choice reaches the screen.
  const receiver = isContractSwap ? sender : (contact.address ?? '');
  const [alertVisible, setAlertVisible] = useState<AlertType>(ALERT_TYPES.CLOSED);
  // Depends on the received amount too, so a new price can change the result. The setter is passed
  // in to let the check open the alert by itself.
  const account = useAccountCheck(receivedFamily, receiver, youGetAmount, setAlertVisible);

  // --- Confirming and submitting ---

  const swapping = useConstant(() =>
    createSwap({
      youPay,
      youGet: props.youGet,
      base,
      quote,
      sender,
      // Lets the user pick the account that pays the fee in the fee token. The answer arrives
      // through `onAnswer` as an address.
      askForPayer: (onAnswer) =>
        push(componentId, 'selectAccountsPay', {
          hideWatchMode: true,
          isSwap: true,
          canShowSelectFamilyList: false,
          item: { family: COIN.TRX },
          assetId: SWAP_FEE_TOKEN.id,
          onSubmit: onAnswer,
          // An empty address stands for a cancelled choice. Without this answer, the flow would go
          // on waiting for a payer.
          onCancel: () => onAnswer(''),
        }),
      // Fails if this screen was closed meanwhile, for example because a link has opened another screen. The history
      // shows the swap then.
      onTaken: (result) =>
        push(componentId, 'SwapFinishScreen', { result }).catch((error) =>
          logError('cv_show_swap_result_error', error),
        ),
    }),
  );
  // The progress lives outside React's state. Rendering uses this snapshot, while event handlers
  // can ask `swapping.get()` for the current value.
  const { stage, failure, retry, memo, priority } = useSyncExternalStore(swapping.subscribe, swapping.get);
  // The fees have a store of their own, so a change in them needs a separate subscription.
  const fees = useSyncExternalStore(swapping.fees.subscribe, swapping.fees.get);
  // Starts the flow once, when the screen appears. The arrow function returns the result of
  // `open`, which React then treats as the effect's cleanup.
  useEffect(() => swapping.open(), []);

  const fetchPrices = () => {
    // Without a known pair there is nothing to ask for, and the prices stay as they are.
    const pair = getSwapBaseQuoteInfo(youPay, props.youGet);
    if (pair) return dispatch(fetchSwapPrices(pair, youPay.amount));
  };
  // Prices are needed only while the user can see them. They are requested each time the screen
  // becomes visible, also on return from the account screen, and the subscription is dropped when
  // the screen is covered or left.
  useVisibility(componentId, (isVisible) => {
    if (isVisible) void fetchPrices();
    else dispatch(removeManualSubscribeFetchkeyPairs());
  });

  const isRunning = stage === 'running';
  // The transfers are signed, but their outcome is unknown. The main button then repeats the
  // submission through `swapping.retry` instead of confirming a new swap, and it is disabled while
  // no retry is possible.
  const isUnanswered = stage === 'unanswered';
  // An empty text means that there is no error. Families without a memo skip the check, and for
  // the others the receiver matters as well as the memo.
  const memoError = needMemoInput(receivedFamily) ? validateMemo(receivedFamily, memo, receiver) : '';
  const { feeAmount, zelFee } = fees;

  function confirm() {
    Keyboard.dismiss();
    // An open question about the receiving account stops the submission. The alert appears again
    // even if the user has closed it before.
    if (account.alert) return setAlertVisible(account.alert);
    // Collects the values of the current rendering, so what is submitted is what the user saw when
    // pressing the button. The amount from the props is replaced because it may belong to an older
    // price.
    const offer: Offer = {
      youPay,
      youGet: { ...props.youGet, amount: youGetAmount },
      sender,
      receiver,
      memo,
      zelFee,
      priority,
      networkFee,
      feeLevels,
    };
    swapping.confirm(offer);
  }

  // The user can't leave while the swap is being submitted. Otherwise, the user could start the same swap again and pay
  // twice.
  const back = () => {
    // Asks the flow directly instead of using `isRunning`, which belongs to the last rendering and
    // could be out of date when the key is pressed.
    if (swapping.get().stage !== 'running') void goBack();
  };
  // The device's back key takes the same path as the header's button. Otherwise it would get round
  // the check in `back`.
  useBackKey(back);

  const costs = { youPay, sender, networkFee, zelFee, feeAmount, minAmountPay: prices.minAmountPay };
  // `rates` has three states: undefined while nothing has arrived, null after a failure, and
  // otherwise the loaded rates. Testing for undefined alone keeps a failure from looking like
  // endless loading.
  const isLoadingFee = isLoadingVipTier || fees.isReadingPayer || fees.rates === undefined;
  const hasFeeFailed = fees.rates === null;
  const isWaiting = isLoadingFee || isLoadingNetworkFee;
  // Read through a selector, so that the message also appears if nothing but a balance has changed.
  const problem = useAppSelector(() => (isWaiting || swap.errorCalcFee || hasFeeFailed ? '' : findProblem(costs)));
  // The wait passed as `isLoadingVipTier` also covers the network fee, so confirming is blocked
  // until both fees are there. A problem with the costs blocks it too, even if all common checks
  // pass.
  const isReady =
    SwapChecks.commonChecks({
      address: receiver,
      isLoadingVipTier: isWaiting,
      isLoadingTransaction: isRunning,
      memoError,
      errorCalcFee: swap.errorCalcFee,
      errorFetchVipTier: hasFeeFailed,
      checkingAccount: account.isChecking,
      errorCheckingAccount: account.alert === ALERT_TYPES.FETCH_ERROR,
    }) && !problem;

  // A failed submission takes precedence over a problem with the costs, since there is room for
  // only one message.
  const message = failure || problem;
  return (
    <Container>
      <NavigationHeader title={t('swap.confirmation.title')} onBack={back} testID="swap-confirmation-title" />
      <KeyboardContainer
        ios={{ contentContainerStyle: styles.content }}
        footer={
          <>
            {message ? (
              <Text
                role="alert"
                size="xsmall"
                lineHeight={16}
                align="center"
                color="common.errorText"
                testID="swap-problem"
              >
                {message}
              </Text>
            ) : null}
            <View>
              <GradientButton
                text={t(isUnanswered ? 'swap.retry' : 'swap.button.convertNow')}
                disabled={isUnanswered ? !retry : !isRunning && (stage === 'stale' || !isReady)}
                loading={isRunning || account.isChecking}
                onPress={isUnanswered ? swapping.retry : confirm}
                testID="swap-convert-button"
              />
              <ButtonBadge showAlert={account.alert !== ALERT_TYPES.CLOSED} />
            </View>
          </>
        }
      >
        <View style={styles.amounts}>
          <Text size="xsmall" align="center" color="common.quietText">
            {t('swap.confirmation.fromTo', {
              amount: exactAmount(youPay.amount, { precision: paid.precision, abbr: '' }).trim(),
              base,
            })}
          </Text>
          <SwapAmountText
            active
            proximity
            value={formatNumber(youGetAmount, false, received.precision)}
            token={quote}
            mark={<ChainMark {...received} />}
            testID="swap-you-get"
          />
        </View>
        {/* The transfers are signed. Receiver and memo can't change now, so text replaces their inputs. */}
        {isUnanswered && (
          <View>
            <ItemWrapper label={t('swap.confirmation.selectAccountLabel')}>
              <WholeAddress address={receiver} />
            </ItemWrapper>
            {memo ? <ItemWrapper label={t('swap.memo')} value={memo} /> : null}
          </View>
        )}
        <View style={[styles.choices, isRunning && styles.resting, isUnanswered && styles.gone]}>
          {isContractSwap ? (
            <View>
              <ItemWrapper label={t('swap.confirmation.selectAccountLabel')}>
                <WholeAddress address={sender} />
              </ItemWrapper>
              <Text size="tiny" lineHeight={16} color="common.quietText">
                {t('swap.alert.sameAddressRuxZel')}
              </Text>
            </View>
          ) : (
            <AddressInputWithOptions
              family={receivedFamily}
              quoteAccounts={quoteAccounts}
              allowCurrentAddress
              label={t('swap.confirmation.selectAccountLabel')}
              placeHolder={t('swap.confirmation.selectAccountPlaceHolder')}
            />
          )}
          <MemoField
            family={receivedFamily}
            texts="swap"
            value={memo}
            memoError={memoError}
            onChange={swapping.onChangeMemo}
            onHandleClickInfo={() => setAlertVisible(ALERT_TYPES.MEMO)}
          />
          {canSelectTxPriority(paid.family) && (
            <View style={styles.speed}>
              <Text size="xsmall" align="center">
                {t('swap.confirmation.processingSpeed')}
              </Text>
              <ButtonSelector
                itemsList={SPEEDS}
                labelExtractor={({ label }) => t(label)}
                valueExtractor={({ value }) => value}
                selectedItem={FEES_PRIORITY.HIGH}
                disabled={isLoadingNetworkFee || isRunning}
                buttonStyle={styles.speedOption}
                onChange={(value) => swapping.choosePriority(value as FeePriority)}
              />
            </View>
          )}
        </View>
        <SwapFacts
          youPay={youPay}
          base={base}
          quote={quote}
          quotation={quotation}
          fees={fees}
          isLoadingFee={isLoadingFee}
          swap={swapping}
          isLocked={isRunning || isUnanswered}
        />
        <Row align="center" testID="swap-convertion-rate-alert" style={styles.notice}>
          <CVIcon name="info-ballon" size={24} color="common.quietText" />
          <Text size="tiny" lineHeight={16} color="common.quietText" style={styles.noticeText}>
            {t('swap.alert.blockchainDelay')}
          </Text>
        </Row>
      </KeyboardContainer>
      <AddressAlert
        texts="swap"
        alertVisible={alertVisible}
        openingAmount={account.openingAmount}
        onClose={() => setAlertVisible(ALERT_TYPES.CLOSED)}
        onRetry={() => {
          // Closes the old alert before the new check starts. In the opposite order, an alert
          // raised by that check could be closed at once.
          setAlertVisible(ALERT_TYPES.CLOSED);
          account.checkAgain();
        }}
      />
    </Container>
  );
}

/**
 * `resting` leaves the choices visible but makes them ignore touches while the swap runs. `gone`
 * hides them without unmounting them, so the inputs keep their own state after signing.
 */
const styles = StyleSheet.create({
  content: { padding: Spacing.medium, gap: Spacing.medium },
  amounts: { alignItems: 'center' },
  choices: { gap: Spacing.medium },
  resting: { pointerEvents: 'none' },
  gone: { display: 'none' },
  speed: { gap: 8 },
  speedOption: { flex: 0.35 },
  notice: { gap: 12 },
  noticeText: { flex: 1 },
});
