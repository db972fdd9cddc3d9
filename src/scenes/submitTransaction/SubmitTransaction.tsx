/**
 * Shows a TRON transaction that was created outside the wallet's own screens, so that the user can check it. Then signs
 * and broadcasts it.
 */
import { GradientButton, SecondaryButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { ActivityIndicatorStyled, Container, Error as ErrorText, Text, View } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import { COIN } from '@wallet-sdk/coins';
import dayjs from 'dayjs';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { push, type ScreenProps } from '@/navigation/open';
import { askPin } from '@/navigation/pin';
import { scenes } from '@/navigation/scenes';
import { dismissAllModals, selectTab } from '@/platform/navigation/navigation';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { isOnline } from '@/platform/network';
import { useConstant } from '@/platform/useConstant';
import { ApiClient } from '@/services/api/ApiClient';
import { getAccountName } from '@/services/api/tronNode';
import type { TransactionDetails } from '@/services/api/tronTransaction';
import { broadcast } from '@/services/chains/broadcast';
import type { Transaction } from '@/services/chains/types';
import { syncBalance } from '@/store/slices/accounts';
import { updateUIList } from '@/store/slices/transactions';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { outcomeOf, type TransactionOutcome } from '@/store/transactionStore';
import { getSecretsController } from '@/wallet/secretsController';
import { refreshBalanceSoon } from '../balance/accountActions';
import { resultOf } from '../shared/resultOf';
import buildContractRows, { type Candidate } from './contractRows';
import { waitForDelivery } from './delivery';
import { pendingOf } from './pending';
import { DetailRow, ExchangeRow, type LegResult, SubmitLoader } from './rows';
import { translateError } from './texts';

/** The user buys a token and pays with TRX. */
interface TokenSale {
  /** False if nothing is bought. The screen then shows the transaction like any other. */
  isExchangeable: boolean;
  /**
   * Only shown in the rows. The amount that is signed is the one inside `tx`.
   */
  trxAmount: number;
  assetName: string;
  /**
   * Identifies the token both when the delivery is checked and when its balance is synchronized
   * afterwards.
   */
  assetId: string;
}

interface Props extends ScreenProps {
  /** The unsigned transaction in hexadecimal. */
  tx: string;
  /** An amount that the transaction itself doesn't contain: the rewards, the unfrozen TRX or the tokens bought. */
  tokenAmount?: number;
  /**
   * Number of decimal places by which raw token amounts are shifted in the contract rows: 2500000
   * with a precision of 6 appears as 2.5. Without it, the precision is 0 and amounts stay
   * unchanged. The rows of a sale don't use it.
   */
  tokenPrecision?: number;
  exchangeOption?: TokenSale;
  /** The resource that the user gets for freezing TRX: bandwidth or energy. */
  resource?: string;
  /** Names of candidates that the caller already has. The names of all other candidates in the vote are fetched. */
  voteList?: readonly { address: string; name: string }[];
}

/**
 * Both parts are stored together, so the vote rows never appear before the candidates' names are
 * known.
 */
interface Loaded {
  details: TransactionDetails;
  candidates: Candidate[];
}

/**
 * State of one half of a sale. Null means that there is no result to show, either because the half
 * hasn't started or because the payment is unconfirmed. The row then says "Waiting...", while
 * 'running' shows a spinner.
 */
type Leg = LegResult | 'running' | null;

/** How long the screen shows that the tokens have arrived before the result screen opens, in milliseconds. */
const DELIVERY_DISPLAY_TIME = 1_500;
const NO_CANDIDATES: NonNullable<Props['voteList']> = [];

/**
 * Decodes the transaction, then looks up the names of all voted candidates in parallel, keeping
 * the order of the votes. If a single lookup fails, the whole call rejects and `loadDetails` shows
 * the transaction as not loaded.
 */
async function load(tx: string, voteList: NonNullable<Props['voteList']>): Promise<Loaded> {
  const details = await ApiClient.getTransactionDetails(tx);
  const nameOf = async (address: string) =>
    voteList.find((candidate) => candidate.address === address)?.name ?? (await getAccountName(address));
  const candidates = await Promise.all(
    (details.votesList ?? []).map(async (vote) => ({ ...vote, name: (await nameOf(vote.voteAddress)).toUpperCase() })),
  );
  return { details, candidates };
}

/** The key replaces the whole screen if another transaction is opened, so that only the transaction shown is signed. */
export default function TransactionDetailWrapper(props: Props) {
  return <TransactionDetail key={props.tx} {...props} />;
}

function TransactionDetail(props: Props) {
  const { tx, tokenAmount = 0, tokenPrecision = 0, exchangeOption, resource, voteList = NO_CANDIDATES } = props;
  const { componentId, goBack } = props;
  // Null both if no option was passed and if nothing is bought, so the code below needs to test
  // only `sale`.
  const sale = exchangeOption?.isExchangeable ? exchangeOption : null;
  const dispatch = useAppDispatch();
  const { currentAddress, selectedAsset } = useAppSelector((state) => state.assetControl);
  // Has two uses: it is the time shown in the rows, and the lower limit for the delivery. Since it
  // precedes the payment, a transfer that isn't later than this belongs to something else.
  const openedAt = useConstant(Date.now);
  const [isLoading, setLoading] = useState(true);
  const [isConnected, setConnected] = useState(false);
  const [loaded, setLoaded] = useState<Loaded | null>(null);
  const [isSubmitting, setSubmitting] = useState(false);
  const [isSubmitted, setSubmitted] = useState(false);
  const [error, setError] = useState('');
  const [legs, setLegs] = useState<Record<'send' | 'receive', Leg>>({ send: null, receive: null });
  // A ref rather than state, because `awaitDelivery` and its timer may finish long after the
  // render that started them and must read the present value.
  const isOpen = useRef(true);
  // Used only in log entries. It is the selected account, which may differ from the owner that
  // signs in `submit`.
  const owner = { owner_address: currentAddress };

  // Runs when the screen opens and again from the "try again" button. Without a connection it
  // requests nothing and leaves `loaded` as it was. The earlier error is cleared, because any
  // error text disables the submit button.
  async function loadDetails() {
    const isReachable = await isOnline();
    setConnected(isReachable);
    setError('');
    try {
      if (isReachable) setLoaded(await load(tx, voteList));
    } catch (failure) {
      logError('cv_load_data_transaction_detail_submit_error', failure, owner);
      setError(t('submitTransaction.error.noData'));
    }
    // Nothing sets this back to true, so a retry keeps the present rows on screen instead of
    // showing the loader again.
    setLoading(false);
  }
  // Lets the effect below run only once for each mount and still call the function of the latest
  // render.
  const loadAtOnce = useEffectEvent(loadDetails);
  useEffect(() => {
    // Has to be set here and not only as the initial value: in React's Strict Mode the effect is
    // cleaned up and run again during development, and the ref would otherwise stay false and
    // suppress the result screen.
    isOpen.current = true;
    void loadAtOnce();
    return () => {
      isOpen.current = false;
    };
  }, []);

  // Covers more than signing and sending. In a sale, `isSubmitting` ends with the broadcast, but
  // the 'receive' leg keeps running until the wait for the tokens is over. Until then the back key
  // and the close button do nothing.
  const isBusy = isSubmitting || Object.values(legs).includes('running');
  const leave = () => {
    if (!isBusy) void goBack();
  };
  useBackKey(leave);

  const showResult = (outcome: TransactionOutcome) => {
    // The user can be gone by now, and a result must not open on top of another screen.
    if (!isOpen.current) return;
    void push(componentId, 'transactionresult', {
      ...resultOf(outcome),
      onClose: async () => {
        await dismissAllModals();
        dispatch(refreshBalanceSoon());
      },
    });
  };

  // Receives the PIN from `askPin`. Signs and broadcasts the transaction, adds it to the history,
  // and then either opens the result or, in a sale, waits for the tokens.
  async function submit(pin: string) {
    if (!loaded || isBusy || isSubmitted) return;
    // The transaction is signed by the account that it names as its owner, even if another account is selected in the
    // wallet.
    const address = loaded.details.ownerAddress ?? '';
    setSubmitting(true);
    if (sale) setLegs({ send: 'running', receive: null });
    // Used after success and failure alike. `isSubmitted` is never reset, so the submit button
    // stays hidden and another attempt needs the screen to be opened again.
    const endSubmitting = () => {
      setSubmitting(false);
      setSubmitted(true);
    };
    let transaction: Transaction;
    try {
      const secrets = await getSecretsController();
      // What gets signed is `tx` as it was passed in. The decoded details only serve to build the
      // history record once the hash is known.
      transaction = await broadcast(
        { family: COIN.TRX, address },
        () => secrets.signTransaction(pin, address, { coin: 'TRX', data: tx }, COIN.TRX),
        (hash) => pendingOf(hash, loaded.details, tokenAmount, selectedAsset),
      );
    } catch (failure) {
      // After a failure there is neither a history record nor a result screen. The error appears
      // below the rows, and in a sale the payment is marked as failed while the delivery never
      // starts.
      endSubmitting();
      logError('submit_transaction', failure, owner);
      setError(translateError((failure as { code?: unknown }).code));
      if (sale) setLegs({ send: 'FAIL', receive: null });
      return;
    }
    endSubmitting();
    // Happens before the outcome is examined, so an unconfirmed transaction appears in the history
    // too.
    dispatch(updateUIList({ transaction, family: COIN.TRX }, address));
    const outcome = outcomeOf(transaction);
    if (sale) await awaitDelivery(sale, address, outcome);
    else showResult(outcome);
  }

  async function awaitDelivery({ assetId }: TokenSale, address: string, outcome: TransactionOutcome) {
    // Without a confirmed success the payment isn't marked as failed, because it may still have
    // reached the chain. It stays null until the delivery decides.
    const payment = outcome === 'success' ? 'SUCCESS' : null;
    setLegs({ send: payment, receive: 'running' });
    // Takes up to five attempts, each followed by a pause of 3.5 seconds, so a delivery that
    // doesn't arrive is given up after 17.5 seconds plus the time of the requests.
    const hasArrived = await waitForDelivery({ address, assetId, since: openedAt });
    // If the tokens have arrived, the payment has succeeded, even if no server confirmed its broadcast.
    setLegs(hasArrived ? { send: 'SUCCESS', receive: 'SUCCESS' } : { send: payment, receive: 'FAIL' });
    // Not awaited, and a failure is only logged, so the balance can't delay or change the result.
    // It runs even if no tokens were seen, since they may arrive later.
    dispatch(syncBalance(address, COIN.TRX, assetId, { forceUpdate: true })).catch((failure) =>
      logError('cv_getting_token_price_submit_exchange_error', failure, owner),
    );
    // If nothing has arrived, no result screen opens. The user stays here, where `SaleRows` offers
    // a message and a button to the swap tab.
    if (hasArrived) setTimeout(() => showResult('success'), DELIVERY_DISPLAY_TIME);
  }

  if (isLoading) {
    return (
      <Container>
        <SubmitLoader />
      </Container>
    );
  }
  return (
    <Container>
      <NavigationHeader title={t('submitTransaction.title')} onClose={isBusy ? undefined : leave} />
      <ScrollView contentContainerStyle={styles.body}>
        {sale ? (
          <SaleRows sale={sale} tokenAmount={tokenAmount} legs={legs} />
        ) : (
          <>
            {loaded ? (
              buildContractRows(loaded.details, tokenAmount, tokenPrecision, loaded.candidates)
            ) : (
              <DetailRow title={t('submitTransaction.error.noData')} text=" " />
            )}
            {resource && <DetailRow title={t('submitTransaction.resource').toUpperCase()} text={resource} />}
            <DetailRow title={t('submitTransaction.time')} text={dayjs(openedAt).format('DD/MM/YYYY HH:mm:ss')} />
          </>
        )}
        <View style={styles.action}>
          {!isConnected ? (
            <>
              <Text size="smaller" align="center" color="common.quietText" style={styles.message}>
                {t('submitTransaction.error.disconnectedMessage')}
              </Text>
              <SecondaryButton onPress={loadDetails}>{t('submitTransaction.button.tryAgain')}</SecondaryButton>
            </>
          ) : isSubmitting ? (
            <ActivityIndicatorStyled size="small" />
          ) : (
            !isSubmitted && (
              <GradientButton
                text={t('submitTransaction.button.submit')}
                disabled={!loaded || error !== ''}
                onPress={() => askPin(submit)}
                testID="submit-transaction-button"
              />
            )
          )}
        </View>
        {error !== '' && <ErrorText role="alert">{error}</ErrorText>}
      </ScrollView>
    </Container>
  );
}

interface SaleProps {
  sale: TokenSale;
  tokenAmount: number;
  legs: Record<'send' | 'receive', Leg>;
}

function SaleRows({ sale: { trxAmount, assetName }, tokenAmount, legs }: SaleProps) {
  // Splits a leg into the two properties of `ExchangeRow`: 'running' becomes loading without a
  // result, 'FAIL' becomes a result without loading, and null becomes neither.
  const stateOf = (leg: Leg) => ({ loading: leg === 'running', result: leg === 'running' ? null : leg });
  return (
    <>
      <DetailRow title="Exchange" text="Token sale from @Corvane." />
      <DetailRow title="TRX" text={trxAmount} />
      <DetailRow title="Asset" text={`${tokenAmount} ${assetName}`} />
      <ExchangeRow title={t('submitTransaction.exchange.send', { sendtoken: 'TRX ' })} {...stateOf(legs.send)} />
      <ExchangeRow
        title={t('submitTransaction.exchange.receive', { receivetoken: assetName })}
        {...stateOf(legs.receive)}
      />
      {legs.receive === 'FAIL' && (
        <>
          <DetailRow
            title={t('submitTransaction.message').toUpperCase()}
            text={t('submitTransaction.exchange.error')}
            textSize="xsmall"
          />
          <View style={styles.action}>
            <GradientButton text={t('submitTransaction.button.continue').toUpperCase()} onPress={leaveForSwap} />
          </View>
        </>
      )}
    </>
  );
}

/**
 * The tab is changed while the modals still cover it, so that closing them reveals the swap screen
 * directly.
 */
async function leaveForSwap() {
  await selectTab(scenes.swapTabIndex);
  await dismissAllModals();
}

const styles = StyleSheet.create({
  body: { flexGrow: 1, padding: Spacing.medium, paddingBottom: Spacing.large },
  action: { marginVertical: Spacing.large },
  message: { marginBottom: Spacing.medium },
});
