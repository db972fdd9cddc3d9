/** Requests for a payment or a swap that somebody sends as a link or a QR code. */

export interface InvoiceData {
  qrCodeAddress: string;
  /** Amount in `qrCodeCurrency`, or in the requested token if `qrCodeCurrency` is empty. */
  qrCodeAmount: string | number;
  description: string;
  tokenId: string | null;
  tokenName: string;
  qrCodeCurrency: string;
}

/** Values of the field "type" in a QR code that contains JSON. */
export const qrCodeTypes = { invoice: 'invoice', browser: 'url' } as const;

/**
 * Fields of a link or a QR code. They come from outside the wallet and aren't checked yet, so they can have any type.
 */
type InvoiceFields = Partial<Record<'address' | 'amount' | 'data' | 'tokenId' | 'tokenName' | 'currency', unknown>>;

/** Maximum length of a payment request's description. Payment requests with a longer one are refused. */
export const MAX_DESCRIPTION = 500;

const isText = (value: unknown) => typeof value === 'string';
const isTextOrNumber = (value: unknown) => isText(value) || typeof value === 'number';

/** Contract addresses of ETH and BSC are often written in mixed case. The wallet stores them in lower case. */
const readId = (id: string) => (/^0x/i.test(id) ? id.toLowerCase() : id);

/**
 * Checks the fields of a payment request. The amount and the token's id can be text or a number, all other fields must
 * be text. Throws if a field has another type.
 */
export function formatInvoiceData({
  address = '',
  amount = 0,
  data = '',
  tokenId = null,
  tokenName = '',
  currency = '',
}: InvoiceFields): InvoiceData {
  const isReadable =
    isText(address) &&
    isText(data) &&
    isText(tokenName) &&
    isText(currency) &&
    isTextOrNumber(amount) &&
    (tokenId === null || isTextOrNumber(tokenId));
  if (!isReadable) throw new TypeError('The fields of an invoice must be texts');
  // Removes line breaks, because with many of them the sender of the request could push important details off the
  // screen.
  const description = data.replace(/\s+/g, ' ').trim();
  return {
    qrCodeAddress: address,
    qrCodeAmount: amount,
    description,
    tokenId: tokenId === null ? null : readId(String(tokenId)),
    tokenName,
    qrCodeCurrency: currency,
  };
}

/**
 * Ids of the assets in a link or a notification that asks for a swap: the user pays `baseToken` and receives
 * `quoteToken`.
 */
export interface SwapLinkData {
  baseToken: string | null;
  quoteToken: string | null;
}

export const formatSwapData = ({ base = null, quote = null }: Record<string, string | null>): SwapLinkData => ({
  baseToken: base,
  quoteToken: quote,
});

interface InvoiceCode {
  /** Amount as the user typed it: in `currency`, or in the requested token if `currency` is empty. */
  amount: string;
  data: string;
  tokenName: string;
  tokenId: string;
  address: string;
  /** Currency of `amount`. Empty if `amount` is in the requested token. */
  currency: string;
}

/**
 * Returns the text for the QR code of a payment request. Its format must stay, because other versions of the wallet
 * read it, too.
 */
export const invoiceCode = ({ amount, data, tokenName, tokenId, address, currency }: InvoiceCode) =>
  JSON.stringify({ type: qrCodeTypes.invoice, amount, data, tokenName, tokenId, address, currency });
