/** A payment or a swap that somebody asks for, by a link or a QR code. */

export interface InvoiceData {
  qrCodeAddress: string;
  /** In the currency, when there is one, else in the token. */
  qrCodeAmount: string | number;
  description: string;
  tokenId: string | null;
  tokenName: string;
  qrCodeCurrency: string;
}

/** What a code with JSON in it is about: its member "type". */
export const qrCodeTypes = { invoice: 'invoice', browser: 'url' } as const;

/** The fields of a link or a code, as somebody else wrote them. */
type InvoiceFields = Partial<Record<'address' | 'amount' | 'data' | 'tokenId' | 'tokenName' | 'currency', unknown>>;

/** Longer ones are refused, wherever they come from. */
export const MAX_DESCRIPTION = 500;

const isText = (value: unknown) => typeof value === 'string';
const isTextOrNumber = (value: unknown) => isText(value) || typeof value === 'number';

/** Contracts of Ethereum's kind are often written in mixed letters; the wallet keeps their ids in small ones. */
const readId = (id: string) => (/^0x/i.test(id) ? id.toLowerCase() : id);

/** Fails when a field is neither missing nor a text, or a number where one makes sense. */
export function formatInvoiceData({
  address = '',
  amount = 0,
  data = '',
  tokenId = null,
  tokenName = '',
  currency = '',
}: InvoiceFields): InvoiceData {
  const isReadable =
    [address, data, tokenName, currency].every(isText) && [amount, tokenId ?? ''].every(isTextOrNumber);
  if (!isReadable) throw new TypeError('The fields of an invoice must be texts');
  // Somebody else's empty lines must not push away what the user has to read.
  const description = String(data).replace(/\s+/g, ' ').trim();
  return {
    ...{ qrCodeAddress: address, qrCodeAmount: amount, description },
    ...{ tokenId: tokenId === null ? null : readId(String(tokenId)), tokenName, qrCodeCurrency: currency },
  } as InvoiceData;
}

/** The assets that a link or a notification asks to swap, as it names them. */
export interface SwapLinkData {
  baseToken: string | null;
  quoteToken: string | null;
}

export const formatSwapData = ({ base = null, quote = null }: Record<string, string | null>): SwapLinkData => ({
  baseToken: base,
  quoteToken: quote,
});

interface InvoiceCode {
  /** As it was typed, in the currency when there is one. */
  amount: string;
  data: string;
  tokenName: string;
  tokenId: string;
  address: string;
  /** Empty for an amount in the token. */
  currency: string;
}

/** The text in an invoice's QR code. Other versions of the wallet read it too. */
export const invoiceCode = ({ amount, data, tokenName, tokenId, address, currency }: InvoiceCode) =>
  JSON.stringify({ type: qrCodeTypes.invoice, amount, data, tokenName, tokenId, address, currency });
