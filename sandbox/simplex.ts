/**
 * Simplex, the partner for buying coins by card. The wallet requests a quote, then a payment. The user approves or
 * declines the payment on Simplex's checkout page. If it is approved, the coins are sent on the chain.
 */
import { randomUUID } from 'node:crypto';
import { BigNumber } from 'bignumber.js';
import type { Ticker } from '../wallet-sdk/coins.ts';
import type { Chains } from './chains/index.ts';
import { DECIMALS } from './chains/tokens.ts';
import { type Market, rateOf } from './market/market.ts';
import { type Answer, type BackEnd, Reply, type SandboxWorld } from './types.ts';
import { escaped, factList, followHash, page } from './webPage.ts';

/**
 * GET /supported-fiat-currencies lists these, and quote refuses any other. Each needs a rate in
 * rateOf, since limitsOf turns a missing one into limits of 0.
 */
const FIATS = ['USD', 'EUR', 'GBP', 'BRL', 'CAD', 'JPY', 'AUD'];
/**
 * The type is string[] rather than a union so that includes accepts whatever text a request
 * contains.
 */
const CRYPTOS: readonly string[] = ['BTC', 'ETH', 'XRP', 'TRX', 'LTC', 'BNB', 'BCH', 'DASH', 'DOGE', 'DGB'];
/** The smallest payment, in dollars. */
const MIN_DOLLARS = 50;
/** The largest payment, in dollars. */
const MAX_DOLLARS = 20_000;
/** The partner's fee as a fraction of the total. */
const FEE = 0.04;
/**
 * In milliseconds, like world.now(), so a quote holds for ten minutes of the sandbox's clock.
 */
const QUOTE_LIFETIME = 10 * 60_000;

/**
 * Amounts count whole coins or whole units of the fiat currency. Only deliver converts them to a
 * coin's smallest unit.
 */
interface Money {
  Currency: string;
  Amount: number;
}

interface Quote {
  user: string;
  crypto: Money;
  fiat: Money;
  expires: number;
}

interface QuoteRequest {
  EndUserID: string;
  DigitalCurrency: string;
  FiatCurrency: string;
  RequestedCurrency: string;
  RequestedAmount: string;
}

interface PaymentRequest {
  AccountDetails: { AppEndUserID: string };
  TransactionDetails: {
    PaymentDetails: {
      QuoteID: string;
      PaymentID: string;
      DestinationWallet: { Currency: string; Address: string; Tag: string };
    };
  };
}

/**
 * A payment starts as submitted and moves once, to approved or declined. The name is also the
 * state that decide and the checkout page test.
 */
type EventName = 'payment_request_submitted' | 'payment_simplexcc_approved' | 'payment_simplexcc_declined';

interface Payment {
  ID: string;
  CreatedAt: string;
  UpdatedAt: string;
  FiatTotalAmount: Money;
  CryptoTotalAmount: Money;
  PartnerEndUserID: string;
}

/** The latest event of a payment, such as its approval. */
interface Event {
  Name: EventName;
  Timestamp: string;
  Payment: Payment;
  DestinationWallet: { Currency: string; Address: string; Tag: string };
}

const refuse = (message: string, status = 400) => new Reply(status, { message });

/**
 * Rounds the converted limits to two significant digits. At a rate of 0.923, 50 dollars are 46.15
 * and become 46, and 20,000 dollars are 18,460 and become 18,000. toPrecision writes the latter as
 * "1.8e+4", which Number turns back into a plain number.
 */
function limitsOf(fiat: string) {
  const inFiat = (dollars: number) => Number((dollars * (rateOf(fiat) ?? 0)).toPrecision(2));
  return { MinAmount: inFiat(MIN_DOLLARS), MaxAmount: inFiat(MAX_DOLLARS) };
}

/**
 * Rounds the decimal digits of the number, half up, instead of its binary value: 1.005 with 2
 * decimals gives 1.01, where Math.round(1.005 * 100) / 100 gives 1.
 */
const round = (amount: number, decimals: number) => new BigNumber(amount).decimalPlaces(decimals).toNumber();

/**
 * Lets a request through if its query has a non-empty key, whatever its value. The pages that a
 * browser opens go without this wrapper, because their URLs have no key.
 */
const withKey =
  (answer: Answer): Answer =>
  (request) =>
    request.query.get('key') ? answer(request) : refuse('The client key is missing', 401);

/**
 * Keeps quotes and payments in memory for as long as the back end lives. A payment passes through
 * quote, requestPayment and decide in that order, and each step needs what the one before has
 * stored.
 */
export function createSimplex(world: SandboxWorld, chains: Chains, market: Market): BackEnd {
  const quotes = new Map<string, Quote>();
  /** The latest event of each payment by payment id, oldest payment first. */
  const events = new Map<string, Event>();
  const now = () => new Date(world.now()).toISOString();

  // The requested currency sets the direction, and anything but the coin counts as fiat. At a
  // price of 100 USD, asking for 2 BTC gives a base of 200 and a total of 200 / 0.96 = 208.33.
  // Asking for 100 USD gives a base of 96 and buys 0.96 BTC.
  function quote(request: QuoteRequest) {
    const { DigitalCurrency: crypto, FiatCurrency: fiat, RequestedCurrency, EndUserID: user } = request;
    const price = market.price(crypto) * (rateOf(fiat) ?? 0);
    const asked = Number(request.RequestedAmount);
    // Written as !(asked > 0) so that NaN, from text that isn't a number, is refused too. This
    // must come before the division by price, which is 0 for a fiat currency without a rate.
    if (!CRYPTOS.includes(crypto) || !FIATS.includes(fiat) || !(asked > 0)) return refuse('Nothing to quote');
    const total = RequestedCurrency === crypto ? (asked * price) / (1 - FEE) : asked;
    const { MinAmount, MaxAmount } = limitsOf(fiat);
    // The limits apply to the total with the fee, and both ends are allowed.
    if (total < MinAmount || total > MaxAmount) return refuse('The amount is out of range');

    const base = total * (1 - FEE);
    const id = randomUUID();
    // Gives at most 8 decimals, and fewer if the coin itself has fewer.
    const decimals = Math.min(8, DECIMALS[crypto as Ticker]);
    // An amount requested in coins is kept exactly as asked. Only an amount computed from fiat is
    // rounded.
    const bought = { Currency: crypto, Amount: RequestedCurrency === crypto ? asked : round(base / price, decimals) };
    const paid = { Currency: fiat, Amount: round(total, 2) };
    quotes.set(id, { user, crypto: bought, fiat: paid, expires: world.now() + QUOTE_LIFETIME });
    return {
      QuoteID: id,
      DigitalMoney: bought,
      FiatMoney: { Currency: fiat, BaseAmount: round(base, 2), TotalAmount: paid.Amount },
    };
  }

  // The caller chooses PaymentID, and the checkout and status pages find the payment by it. All
  // checks come before the quote is deleted, so a refused request leaves the quote usable for
  // another try.
  function requestPayment({ AccountDetails, TransactionDetails: { PaymentDetails: details } }: PaymentRequest) {
    const { QuoteID, PaymentID: ID, DestinationWallet } = details;
    const found = quotes.get(QuoteID);
    // A quote of another user gets the same reply as one that doesn't exist.
    if (!found || found.user !== AccountDetails.AppEndUserID) return refuse('Unknown quote');
    if (found.expires < world.now()) return refuse('The quote has run out');
    if (!DestinationWallet.Address || DestinationWallet.Currency !== found.crypto.Currency) return refuse('No wallet');
    // A quote is valid for one payment only.
    quotes.delete(QuoteID);
    const time = now();
    events.set(ID, {
      Name: 'payment_request_submitted',
      Timestamp: time,
      Payment: {
        ID,
        CreatedAt: time,
        UpdatedAt: time,
        PartnerEndUserID: found.user,
        FiatTotalAmount: found.fiat,
        CryptoTotalAmount: found.crypto,
      },
      DestinationWallet,
    });
    return { isKycUpdateRequired: true };
  }

  function deliver({ Payment: { CryptoTotalAmount }, DestinationWallet: { Address, Currency } }: Event) {
    // BNB is the coin of two chains: addresses on BSC begin with "0x", those on the Beacon Chain don't.
    const coin = (Currency === 'BNB' && Address.startsWith('0x') ? 'BSC' : Currency) as Ticker;
    // Converts to the smallest unit: 0.5 of a coin with 8 decimals becomes "50000000". BigInt
    // throws on a fraction or an exponent, so the rest is cut off and toFixed writes plain digits.
    const units = new BigNumber(CryptoTotalAmount.Amount).shiftedBy(DECIMALS[coin]).toFixed(0, BigNumber.ROUND_DOWN);
    chains.fund(coin, Address, BigInt(units));
  }

  // Acts only on an undecided payment, so pressing a button twice can't send the coins twice. The
  // coins go first: if deliver throws, the payment stays undecided. The event is changed in place,
  // so it keeps its position in the map.
  function decide(event: Event, isApproved: boolean) {
    if (event.Name !== 'payment_request_submitted') return;
    if (isApproved) deliver(event);
    event.Name = isApproved ? 'payment_simplexcc_approved' : 'payment_simplexcc_declined';
    event.Timestamp = now();
    event.Payment.UpdatedAt = event.Timestamp;
  }

  // Groups the digits: 1234.5 becomes "1,234.5 USD".
  const write = ({ Amount, Currency }: Money) => `${new BigNumber(Amount).toFormat()} ${Currency}`;
  const factsOf = ({ Payment: { ID, FiatTotalAmount, CryptoTotalAmount }, DestinationWallet }: Event) =>
    factList({
      Payment: ID,
      'You pay': write(FiatTotalAmount),
      'You get': write(CryptoTotalAmount),
      To: DestinationWallet.Address,
      'Memo or tag': DestinationWallet.Tag,
    });
  const statusOf = (event: Event) => `${factsOf(event)}<p>${event.Name}`;
  const unknown = () => page('No such payment', '<p>Please start again in your wallet.', 404);

  return {
    prefix: '/simplex',
    routes: {
      'POST /get-quote': withKey(({ body }) => quote(body as QuoteRequest)),
      'POST /payment-request': withKey(({ body }) => requestPayment(body as PaymentRequest)),
      'GET /supported-crypto-currencies': withKey(() => ({
        SupportedCryptoCurrencies: CRYPTOS.map((TickerSymbol) => ({ TickerSymbol })),
      })),
      'GET /supported-fiat-currencies': withKey(() => ({
        FiatCurrencies: FIATS.map((TickerSymbol) => ({ TickerSymbol, ...limitsOf(TickerSymbol) })),
      })),
      'GET /events/:user': withKey(({ params, query }) => {
        // Pages count from 1. A missing value, 0 or text that isn't a number gives the default.
        const number = Number(query.get('page')) || 1;
        const limit = Number(query.get('limit')) || 20;
        // Newest payment first. The reversal affects only the filtered copy, not the map.
        const own = [...events.values()].filter(({ Payment }) => Payment.PartnerEndUserID === params.user).reverse();
        // Page 2 with a limit of 20 takes the entries 20 to 39. A page past the end is empty.
        const Events = own.slice((number - 1) * limit, number * limit);
        return { Events, page: number, pageCount: Math.max(1, Math.ceil(own.length / limit)) };
      }),

      'GET /checkout': ({ query }) => {
        const event = events.get(query.get('payment_id') ?? '');
        if (!event) return unknown();
        // A decided payment shows its status without buttons, for example when the user reloads
        // the page.
        if (event.Name !== 'payment_request_submitted') return page('Payment status', statusOf(event));
        // Encoded because the URL becomes one parameter inside another URL: a "&" in it would
        // otherwise end the parameter, and a quotation mark would end the HTML attribute.
        const next = encodeURIComponent(query.get('redirect_url') ?? '');
        // Both buttons belong to one form, and each posts to its own path through formaction.
        const button = (decision: string, label: string) =>
          `<button formaction="/simplex/checkout/${escaped(event.Payment.ID)}/${decision}?redirect_url=${next}">${label}</button>`;
        return page(
          'Pay by card',
          `${factsOf(event)}<form method="post">${button('approve', 'Approve')}${button('decline', 'Decline')}</form>`,
        );
      },
      'POST /checkout/:id/:decision': ({ params: { id = '', decision }, query, origin }) => {
        const event = events.get(id);
        if (!event) return unknown();
        // Any decision other than "approve" counts as declining.
        decide(event, decision === 'approve');
        // The checkout page writes an empty redirect_url if it got none, so || is needed here: ??
        // would keep the empty text. A relative path is resolved against the origin.
        const next = new URL(query.get('redirect_url') || '/simplex/success', origin);
        // Redirects only to the wallet's own origin. Otherwise a link to this page could send people to any site.
        return new Reply(303, '', { location: next.origin === origin ? next.href : '/simplex/success' });
      },
      'GET /success': () =>
        page(
          'Thank you',
          '<p>Your wallet shows how the payment goes.<p><button onclick="window.close()">Back to the wallet</button>',
        ),
      'GET /status': () => page('Payment status', followHash('payment')),
      'GET /status/payment/:id': ({ params: { id = '' } }) => {
        const event = events.get(id);
        return event ? page('Payment status', statusOf(event)) : unknown();
      },
    },
  };
}
