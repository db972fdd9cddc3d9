/** The last look at a swap: what is paid and what arrives, where, and what it costs. */
import { ButtonSelector } from '@ui/amountEntry';
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { ActivityIndicatorStyled, Container, CVIcon, Row, Text } from '@ui/kit';
import { Badge, ItemWrapper } from '@ui/sendSummary';
import { Toggle } from '@ui/toggles';
import { Spacing } from '@ui/tokens';
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { useEffect, useRef, useState } from 'react';
import { Keyboard, ScrollView, StyleSheet, View } from 'react-native';
import { FEES_PRIORITY, type FeePriority } from '@/config/constants';
import { logError } from '@/config/logging';
import { SWAP_FEE_TOKEN } from '@/config/tokens';
import { t } from '@/i18n/translator';
import { readClipboard } from '@/platform/clipboard';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { useVisibility } from '@/platform/navigation/useVisibility';
import {
  ALERT_TYPES,
  type AlertType,
  canSelectTxPriority,
  hasFee,
  needMemoInput,
  validateMemo,
} from '@/services/chains/sendRules';
import { calculateQuotation, SwapChecks } from '@/services/chains/swapChecks';
import {
  cutAmount,
  getCvFee,
  getMaxPrecision,
  getSwapBaseQuoteInfo,
  getYouGetAmount,
  isRuxZel,
  type SwapForm,
} from '@/services/swap/arithmetic';
import type { VipTier } from '@/services/swap/vipTiers';
import type { Openers } from '@/store/openers';
import { calcNetworkFee, fetchSwapPrices, loadVipTier, removeManualSubscribeFetchkeyPairs } from '@/store/slices/swap';
import { updateUIList } from '@/store/slices/transactions';
import { store, useAppDispatch, useAppSelector } from '@/store/store';
import { transactionStore } from '@/store/transactionStore';
import { formatNumber } from '@/utils/amounts';
import { HttpError } from '@/utils/http';
import { tryToOpenStore } from '@/wallet/secretsController';
import { statusStore } from '@/wallet/status/statusStore';
import type { StackProps } from '../scenes';
import { AddressAlert } from '../shared/AddressAlert';
import { MemoInput } from '../shared/MemoInput';
import { goBackOnce } from '../shared/pushOnce';
import { RetryError } from '../shared/RetryError';
import { AddressInputWithOptions } from '../shared/recipient/AddressInputWithOptions';
import { useAccountCheck } from '../shared/useAccountCheck';
import { SwapAmountText } from './SwapAmountCard';
import { findProblem } from './swapProblem';
import { checkOffer, type HandOver, type Offer, SwapStopped, signOffer } from './swapRun';

export interface SwapConfirmationOptions {
  youPay: SwapForm;
  youGet: SwapForm;
  /** Tickers. */
  base: string;
  quote: string;
  /** The price that both amounts follow from. */
  price: string | number;
  pinModal: Openers['pinModal'];
  /** Away from the swap, to the balance of what was paid. */
  navigateToTransactionList: () => Promise<void>;
}

const ZEL = SWAP_FEE_TOKEN.abbr;
const ZEL_DECIMALS = 6;
const SPEEDS = [
  { value: FEES_PRIORITY.STANDARD, label: 'swap.confirmation.regular' },
  { value: FEES_PRIORITY.HIGH, label: 'swap.confirmation.priority' },
] as const;

export function SwapConfirmation(props: SwapConfirmationOptions & StackProps) {
  const { componentId, scenes, navigate, youPay, base, quote, pinModal, navigateToTransactionList } = props;
  const { selectedAsset: paid } = youPay;
  const { selectedAsset: received } = props.youGet;
  const receivedFamily = received.family as CoinId;
  const dispatch = useAppDispatch();
  const { prices, networkFee, feeLevels, isLoadingNetworkFee, isLoadingVipTier, ...swap } = useAppSelector(
    (state) => state.swap,
  );
  const { contact } = useAppSelector((state) => state.addressbook);
  const [sender] = useState(() => store.getState().assetControl.currentAddress ?? '');
  const [quoteAccounts] = useState(() => SwapChecks.getAccountsByFamily(props.youGet));
  const isContractSwap = isRuxZel(base, quote);

  // --- What arrives ---

  const isFirstPrice = String(prices.price) === String(props.price);
  const deposit = SwapChecks.getDeposit(youPay, networkFee);
  const youGetAmount =
    isFirstPrice && deposit.eq(youPay.amount)
      ? cutAmount(props.youGet.amount, received.precision)
      : cutAmount(getYouGetAmount(deposit, prices.price, prices.providerTiers), received.precision);
  const quotation = calculateQuotation(youGetAmount, deposit, received.precision);
  const receiver = isContractSwap ? sender : (contact.address ?? '');
  const [alertVisible, setAlertVisible] = useState<AlertType>(ALERT_TYPES.CLOSED);
  const account = useAccountCheck(receivedFamily, receiver, youGetAmount, setAlertVisible);
  const [memo, setMemo] = useState('');
  const memoError = needMemoInput(receivedFamily) ? validateMemo(receivedFamily, memo) : '';

  // --- What it costs ---

  const [speed, setSpeed] = useState<FeePriority>(FEES_PRIORITY.HIGH);
  /** For a payment on another chain: who pays the fee in ZEL. */
  const [feeAddress, setFeeAddress] = useState('');
  const [payWithZel, setPayWithZel] = useState(() => paid.family === COIN.TRX && statusStore.payFeeWithSwapToken);
  /** What the fee follows from; null when that is unknown. */
  const [rates, setRates] = useState<{ tier: VipTier; zelPrice: string } | null>(null);
  const [isFirstTier, setFirstTier] = useState(true);

  const readRates = (tier: VipTier | null) => {
    const zelPrice = store.getState().swap.prices.swapTokenPrice ?? '-1';
    setRates(tier && new BigNumber(zelPrice).gt(0) ? { tier, zelPrice } : null);
    setFirstTier(false);
  };
  const loadTier = (address = feeAddress, withPrice = false) =>
    dispatch(
      loadVipTier(address || sender, `${base}-${quote}`, withPrice ? { youPayAmount: youPay.amount } : null, readRates),
    );
  const estimateFee = (priority = speed) => dispatch(calcNetworkFee(youPay, priority));

  const feeIn = (inZel: boolean) =>
    rates ? getCvFee(youPay.amount, rates.tier, rates.zelPrice, inZel, isContractSwap) : '0';
  const cut = (amount: string, decimals: number) =>
    new BigNumber(amount).decimalPlaces(decimals, BigNumber.ROUND_DOWN).toFixed();
  const feeAmount = cut(feeIn(false), getMaxPrecision(paid.precision));
  const zelAmount = cut(feeIn(true), ZEL_DECIMALS);
  const canPayWithZel = base !== ZEL && !isContractSwap;
  const paysInZel = payWithZel && canPayWithZel && new BigNumber(zelAmount).gt(0);
  const zelFee = paysInZel ? { amount: zelAmount, from: feeAddress || sender } : null;

  function toggleZel() {
    const isOn = !payWithZel;
    statusStore.payFeeWithSwapToken = isOn;
    const choose = (address: string) => {
      setPayWithZel(address !== '');
      setFeeAddress(address);
      loadTier(address);
    };
    if (paid.family === COIN.TRX) {
      setPayWithZel(isOn);
      readRates(swap.vipTier);
    } else if (isOn) {
      navigate(scenes.selectAccountsPay, {
        ...{ hideWatchMode: true, isSwap: true, canShowSelectFamilyList: false },
        ...{ item: { family: COIN.TRX }, assetId: SWAP_FEE_TOKEN.id },
        ...{ onSubmit: choose, onCancel: () => choose('') },
      });
    } else {
      choose('');
    }
  }

  const fetchPrices = () => {
    const pair = getSwapBaseQuoteInfo(youPay, props.youGet);
    if (pair) return dispatch(fetchSwapPrices(pair, youPay.amount));
  };
  useVisibility(componentId, (isVisible) => {
    if (isVisible) fetchPrices();
    else dispatch(removeManualSubscribeFetchkeyPairs());
  });
  useEffect(() => {
    loadTier();
    estimateFee();
  }, []);

  // --- The swap itself ---

  const [isRunning, setRunning] = useState(false);
  const [failure, setFailure] = useState('');
  /** Signed and handed over, but nobody answered. */
  const [unanswered, setUnanswered] = useState<HandOver | null>(null);
  const isBusy = useRef(false);

  const begin = () => {
    if (isBusy.current) return false;
    isBusy.current = true;
    setRunning(true);
    setFailure('');
    return true;
  };
  const stop = (message: string) => {
    isBusy.current = false;
    setRunning(false);
    setFailure(message);
  };

  async function handOver(swapping: HandOver) {
    try {
      const result = await swapping.run();
      if (!result.broadcastId && !result.hash) {
        setUnanswered(swapping.canRepeat ? swapping : null);
        return stop(t('swap.error.hashNotFound'));
      }
      try {
        const transaction = swapping.toRecord(result);
        transactionStore.save(transaction);
        dispatch(updateUIList({ family: paid.family, transaction }, sender));
      } catch (error) {
        logError('pe_save_transaction_and_update_ui', error);
      }
      navigate(scenes.swapFinish, { result, navigateToTransactionList });
    } catch (error) {
      logError('swap_call_Evaluation_Machine', error);
      const isRefused = error instanceof Error && error.cause instanceof HttpError && error.cause.status < 500;
      setUnanswered(isRefused ? null : swapping);
      stop(t(isRefused ? 'swap.error.sendingTransaction' : 'swap.error.noAnswer'));
    }
  }

  async function run(pin: string, offer: Offer) {
    if (!begin()) return;
    let swapping: HandOver;
    try {
      await checkOffer(offer);
      swapping = await signOffer(pin, offer);
    } catch (error) {
      logError('swap_run_Transaction_Job', error);
      fetchPrices();
      return stop(error instanceof SwapStopped ? error.message : t('swap.error.swapProcess'));
    }
    await handOver(swapping);
  }

  function confirm() {
    Keyboard.dismiss();
    if (account.alert) return setAlertVisible(account.alert);
    const offer: Offer = {
      ...{ youPay, youGet: { ...props.youGet, amount: youGetAmount }, sender, receiver, memo, zelFee },
      ...{ priority: speed, networkFee, feeLevels },
    };
    pinModal({ shouldGoBack: true, testInput: tryToOpenStore, onSuccess: (pin) => run(pin, offer) });
  }
  const retry = (swapping: HandOver) => void (begin() && handOver(swapping));

  // Whoever could leave while it goes out would pay again.
  const back = () => {
    if (!isBusy.current) goBackOnce(props);
  };
  useBackKey(back);

  const costs = { youPay, sender, networkFee, zelFee, feeAmount, minAmountPay: prices.minAmountPay };
  const isWaiting = isLoadingVipTier || isFirstTier || isLoadingNetworkFee;
  const problem = isWaiting || swap.errorCalcFee || !rates ? '' : findProblem(costs);
  const isReady =
    SwapChecks.commonChecks({
      ...{ address: receiver, isLoadingVipTier: isWaiting, isLoadingTransaction: isRunning, memoError },
      ...{ errorCalcFee: swap.errorCalcFee, errorFetchVipTier: !rates, checkingAccount: account.isChecking },
      errorCheckingAccount: account.alert === ALERT_TYPES.FETCH_ERROR,
    }) && !problem;

  const amountText = `${formatNumber(youPay.amount, false, paid.precision)} ${base}`;
  const feeText =
    payWithZel && (paysInZel || isContractSwap)
      ? `${formatNumber(zelAmount, false, ZEL_DECIMALS)} ${ZEL}`
      : `${formatNumber(feeAmount, false, getMaxPrecision(paid.precision))} ${base}`;
  const spinner = <ActivityIndicatorStyled size="small" />;
  const message = failure || problem;
  return (
    <Container>
      <NavigationHeader title={t('swap.confirmation.title')} onBack={back} testID="swap-confirmation-title" />
      <ScrollView
        automaticallyAdjustKeyboardInsets
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        contentContainerStyle={styles.content}
      >
        <View style={styles.amounts}>
          <Text size="xsmall" align="center" color="common.quietText">
            {t('swap.confirmation.fromTo', { amount: formatNumber(youPay.amount, false, paid.precision), base })}
          </Text>
          <SwapAmountText
            active
            proximity
            value={formatNumber(youGetAmount, false, received.precision)}
            token={quote}
            testID="swap-you-get"
          />
        </View>
        {/* What is signed already stays as it is shown. */}
        <View style={[styles.choices, { pointerEvents: isRunning || unanswered ? 'none' : 'auto' }]}>
          {isContractSwap ? (
            <View>
              <ItemWrapper label={t('swap.confirmation.selectAccountLabel')} value={sender} />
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
          {needMemoInput(receivedFamily) && (
            <View>
              <MemoInput
                label={t('swap.memo')}
                placeholder={t('swap.memoInputPlaceholder')}
                inputMessage={t('swap.memoInputMessage')}
                testID="swap-memo-input"
                value={memo}
                memoError={memoError}
                onChangeInput={setMemo}
                onPaste={async () => setMemo(await readClipboard().catch(() => ''))}
                onHandleClickInfo={() => setAlertVisible(ALERT_TYPES.MEMO)}
              />
            </View>
          )}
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
                onChange={(value) => {
                  if (value === speed) return;
                  setSpeed(value as FeePriority);
                  estimateFee(value as FeePriority);
                }}
              />
            </View>
          )}
        </View>
        <View testID="swap-confirmation-info">
          <ItemWrapper label={t('swap.confirmation.convert')} value={`${amountText} to ${quote}`} />
          {!isLoadingVipTier && !isFirstTier && !rates ? (
            <RetryError
              message={t('swap.confirmation.couldNotFetchSwapFee')}
              onPress={() => loadTier(feeAddress, true)}
            />
          ) : (
            <ItemWrapper
              label={t('swap.confirmation.fee')}
              value={isLoadingVipTier || isFirstTier ? undefined : feeText}
              testID="swap-fee"
            >
              {(isLoadingVipTier || isFirstTier) && spinner}
            </ItemWrapper>
          )}
          {canPayWithZel && (
            <ItemWrapper
              label={
                <Row flex={1} align="center" justify="space-between" style={styles.toggle}>
                  <Text size="xsmall">{t('swap.confirmation.payWithZel')}</Text>
                  <Toggle
                    name={t('swap.confirmation.payWithZel')}
                    value={payWithZel}
                    onAsyncPress={toggleZel}
                    disabled={isRunning || unanswered !== null}
                    testID="swap-pay-with-zel"
                  />
                </Row>
              }
            />
          )}
          {hasFee(paid.family) &&
            (swap.errorCalcFee ? (
              <RetryError
                message={swap.errorCalcFeeMessage}
                loading={isLoadingNetworkFee}
                onPress={() => estimateFee()}
              />
            ) : (
              <ItemWrapper
                label={t('swap.confirmation.networkFee')}
                value={
                  isLoadingNetworkFee
                    ? undefined
                    : `${formatNumber(networkFee, false, paid.precision)} ${SwapChecks.getFamilyName(paid.family)}`
                }
                testID="swap-network-fee"
              >
                {isLoadingNetworkFee && spinner}
              </ItemWrapper>
            ))}
          <ItemWrapper
            label={t('swap.confirmation.totalConvert')}
            value={isWaiting ? undefined : SwapChecks.getTotalConvert(feeAmount, youPay, base, paysInZel, networkFee)}
            testID="swap-total"
          >
            {isWaiting && spinner}
          </ItemWrapper>
        </View>
        <Row justify="space-between" align="center" testID="swap-convertion-rate">
          <Text size="tiny" color="common.quietText">
            {t('swap.confirmation.conversionRate')}
          </Text>
          <Text size="tiny">{`1 ${base} = ${quotation} ${quote}`}</Text>
        </Row>
        <Row align="center" testID="swap-convertion-rate-alert" style={styles.notice}>
          <CVIcon name="info-ballon" size={24} color="common.infoBallon" />
          <Text size="tiny" lineHeight={16} color="common.quietText" style={styles.noticeText}>
            {t('swap.alert.blockchainDelay')}
          </Text>
        </Row>
      </ScrollView>
      <View style={styles.action}>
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
            text={t(unanswered ? 'swap.retry' : 'swap.button.convertNow')}
            disabled={!unanswered && !isRunning && !isReady}
            loading={isRunning || account.isChecking}
            onPress={() => (unanswered ? retry(unanswered) : confirm())}
            testID="swap-convert-button"
          />
          {account.alert !== ALERT_TYPES.CLOSED && (
            <View style={styles.marker}>
              <Badge animation="fadeIn">
                <Text color="white">!</Text>
              </Badge>
            </View>
          )}
        </View>
      </View>
      <AddressAlert
        texts="swap"
        alertVisible={alertVisible}
        onClose={() => setAlertVisible(ALERT_TYPES.CLOSED)}
        onRetry={() => {
          setAlertVisible(ALERT_TYPES.CLOSED);
          account.checkAgain();
        }}
      />
    </Container>
  );
}

const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingHorizontal: Spacing.medium, paddingBottom: Spacing.medium, gap: Spacing.medium },
  amounts: { alignItems: 'center' },
  choices: { gap: Spacing.medium },
  speed: { gap: 8 },
  speedOption: { flex: 0.35 },
  toggle: { paddingTop: 6 },
  notice: { gap: 12 },
  noticeText: { flex: 1 },
  action: { padding: Spacing.medium, gap: 10 },
  marker: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
