/** A payment that somebody asks for, by a link or a QR code. */

export interface InvoiceData {
  qrCodeAddress: string;
  /** In the currency, when there is one, else in the token. */
  qrCodeAmount: string | number;
  description: string;
  tokenId: string | null;
  tokenName: string;
  qrCodeCurrency: string;
}

interface InvoiceFields {
  address?: string;
  amount?: string | number;
  data?: unknown;
  tokenId?: string | null;
  tokenName?: string;
  currency?: string;
}

/** Fails when the description isn't a text. */
export function formatInvoiceData({
  address = '',
  amount = 0,
  data = '',
  tokenId = null,
  tokenName = '',
  currency = '',
}: InvoiceFields): InvoiceData {
  if (typeof data !== 'string') throw new TypeError('The description of an invoice must be a text');
  return {
    ...{ qrCodeAddress: address, qrCodeAmount: amount, description: data },
    ...{ tokenId, tokenName, qrCodeCurrency: currency },
  };
}
