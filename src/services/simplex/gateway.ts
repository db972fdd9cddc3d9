/**
 * The client for the gateway of Simplex, which processes the card payments. The gateway identifies users by the
 * wallet's main TRX address. No function here throws. After an error, which is logged, the result is undefined or has
 * an `ErrorName`.
 */
import { HttpError, requestData } from '@wallet-sdk/http';
import { BigNumber } from 'bignumber.js';
import { PAGINATION_LIST_SIZE } from '@/config/constants';
import { logError } from '@/config/logging';
import { appManifest } from '@/config/manifest';
import { setting } from '@/config/settings';
import type { PaymentAmount, SimplexPayments } from '@/wallet/accounts/records';
import { ERROR_TYPES } from '../chains/errors';

const PARTNER = 'pelora';

export interface QuoteRequest {
  /** `crypto` is the ticker of the asset to buy, and `fiat` is the code of the currency to pay with. */
  crypto: string;
  fiat: string;
  /** The ticker in which `amount` is given: equal to `crypto` or to `fiat`. */
  requested: string;
  amount: string;
}

type GatewayAmount = number | string | null;

/** A quote from the gateway. Any field may be missing. */
export interface QuoteAnswer {
  QuoteID?: string;
  DigitalMoney?: { Currency?: string; Amount?: GatewayAmount };
  FiatMoney?: { Currency?: string; BaseAmount?: GatewayAmount; TotalAmount?: GatewayAmount };
  /** One of `ERROR_TYPES`. If this is set, there is no quote. */
  ErrorName?: string;
}

export interface PaymentRequest {
  quoteId: string;
  crypto: string;
  /** The address that receives the coins. `tag` is the memo or destination tag that it needs. */
  address: string;
  tag: string;
  paymentId: string;
  orderId: string;
}

export interface FiatCurrency {
  TickerSymbol: string;
  MinAmount: number | string;
  MaxAmount: number | string;
}

/** @public */
export type PaymentOrder = SimplexPayments & {
  fiatTotalAmount: PaymentAmount;
  cryptoTotalAmount: PaymentAmount;
  destinationWallet: NonNullable<SimplexPayments['destinationWallet']>;
};

interface GatewayMoney {
  Amount?: GatewayAmount;
  Currency?: string | null;
}

/** The latest event of a payment. */
interface PaymentEvent {
  Name?: string | null;
  Timestamp?: string | null;
  Payment?: {
    ID?: string | null;
    CreatedAt?: string | null;
    UpdatedAt?: string | null;
    FiatTotalAmount?: GatewayMoney | null;
    CryptoTotalAmount?: GatewayMoney | null;
    PartnerEndUserID?: string | null;
  } | null;
  DestinationWallet?: { Currency?: string | null; Address?: string | null; Tag?: string | null } | null;
}

const addressOf = (path: string, query: Record<string, string | number> = {}) =>
  `${setting('SIMPLEX_API')}${path}?${new URLSearchParams({ ...query, key: setting('SIMPLEX_API_KEY') })}`;

const messageOf = (error: unknown): string => {
  const data = error instanceof HttpError ? error.body : null;
  return data && typeof data === 'object' && 'message' in data ? String(data.message) : '';
};

/** The wallet's error names, by the gateway's error numbers. */
const ERROR_NAMES: Partial<Record<string, string>> = { 101: ERROR_TYPES.NOT_SUPPORTED_COUNTRY };

export async function fetchSimplexQuote(
  endUserId: string,
  { crypto, fiat, requested, amount }: QuoteRequest,
): Promise<QuoteAnswer> {
  try {
    return await requestData<QuoteAnswer>(addressOf('/get-quote'), {
      body: {
        EndUserID: endUserId,
        DigitalCurrency: crypto,
        FiatCurrency: fiat,
        RequestedCurrency: requested,
        RequestedAmount: amount,
        WalletID: PARTNER,
        ClientIP: '',
        PaymentMethods: ['credit_card'],
      },
    });
  } catch (error) {
    logError('zel_fetchSimplexQuote_error', error);
    return { ErrorName: ERROR_NAMES[messageOf(error)] ?? ERROR_TYPES.SIMPLEX_UNKOWN };
  }
}

/** Registers a payment with the gateway. The user then completes it on the gateway's checkout page. */
export async function fetchSimplexPaymentRequest(
  endUserId: string,
  { quoteId, crypto, address, tag, paymentId, orderId }: PaymentRequest,
): Promise<{ isKycUpdateRequired?: boolean } | undefined> {
  try {
    return await requestData(addressOf('/payment-request'), {
      body: {
        AccountDetails: {
          AppProviderID: PARTNER,
          AppVersionID: appManifest.version,
          AppEndUserID: endUserId,
          AppInstallDate: '',
          SignupLogin: {
            IP: '',
            Location: '',
            Uaid: '',
            AcceptLanguage: '',
            HTTPAcceptLanguage: '',
            UserAgent: '',
            CookieSessionID: '',
            Timestamp: new Date().toISOString(),
          },
        },
        TransactionDetails: {
          PaymentDetails: {
            QuoteID: quoteId,
            PaymentID: paymentId,
            OrderID: orderId,
            DestinationWallet: { Currency: crypto, Address: address, Tag: tag },
            OriginalHTTPRefURL: setting('SIMPLEX_REFERRER'),
          },
        },
      },
    });
  } catch (error) {
    logError('zel_simplex_payment_request_error', error);
    logError('zel_simplex_payment_request_error_reason', messageOf(error));
  }
}

async function orNothing<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
  try {
    return await ask();
  } catch (error) {
    logError('zel_fetchSimplexQuote_error', error);
  }
}

export const fetchSimplexCryptoCurrencies = () =>
  orNothing(async () => {
    const answer = await requestData<{ SupportedCryptoCurrencies?: { TickerSymbol: string }[] }>(
      addressOf('/supported-crypto-currencies'),
    );
    return answer.SupportedCryptoCurrencies;
  });

export const fetchSimplexFiatCurrencies = () =>
  orNothing(async () => {
    const answer = await requestData<{ FiatCurrencies?: FiatCurrency[] }>(addressOf('/supported-fiat-currencies'));
    return answer.FiatCurrencies;
  });

function toAmount(money: GatewayMoney | null | undefined): PaymentAmount {
  const amount = new BigNumber(money?.Amount ?? 0).toNumber();
  return { amount: Number.isFinite(amount) ? amount : 0, currency: money?.Currency ?? '' };
}

function toOrder({ Name, Timestamp, Payment, DestinationWallet }: PaymentEvent): PaymentOrder {
  const { Currency, Address, Tag } = DestinationWallet ?? {};
  return {
    paymentId: Payment?.ID ?? '',
    eventName: Name ?? '',
    createdAt: Payment?.CreatedAt ?? '',
    updatedAt: Payment?.UpdatedAt ?? '',
    fiatTotalAmount: toAmount(Payment?.FiatTotalAmount),
    cryptoTotalAmount: toAmount(Payment?.CryptoTotalAmount),
    partnerEndUserId: Payment?.PartnerEndUserID ?? '',
    destinationWallet: { currency: Currency ?? '', address: Address ?? '', tag: Tag ?? '' },
    timestamp: Timestamp ?? '',
  };
}

/** Fetches a page of the user's payments. */
export const fetchSimplexPaymentHistory = (endUserId: string, page: number) =>
  orNothing(async () => {
    const answer = await requestData<{ Events?: PaymentEvent[] | null; page: number; pageCount: number }>(
      addressOf(`/events/${endUserId}`, { page, limit: PAGINATION_LIST_SIZE }),
    );
    return { paymentHistory: (answer.Events ?? []).map(toOrder), page: answer.page, pageCount: answer.pageCount };
  });
