/**
 * Reads the text of a scanned QR code: an address, an invoice or the URL of a web page. Anybody can print such a code,
 * so its content is checked. If the wallet can't use the code, a `DataError` with the reason is thrown.
 */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { t } from '@/i18n/translator';
import type { SelectedAsset } from '@/store/slices/assetControl';
import { readAmount } from '@/store/slices/qrCodePayment';
import { DataError } from '@/utils/dataError';
import { formatInvoiceData, type InvoiceData, MAX_DESCRIPTION, qrCodeTypes } from '@/utils/invoice';
import { isJsonString, isURL, shortName, validateId } from '@/utils/texts';
import { AccountHelpers } from '@/wallet/accountHelpers';
import { walletSdk } from '@/wallet/sdk';
import { scannedAddress } from '../shared/recipient/scannedAddress';

export type ScannedCode =
  { type: 'address'; address: string } | { type: 'invoice'; invoice: InvoiceData } | { type: 'url'; url: string };

/** The account that would pay. */
export interface Payer {
  family: CoinId;
  address: string;
  asset: SelectedAsset;
  /** Balance of the selected asset. Null if it is unknown. The payment screen then fetches it and checks it again. */
  balance: string | null;
}

export async function readCode(text: string, payer: Payer): Promise<ScannedCode> {
  if (!isJsonString(text)) {
    const address = scannedAddress(text);
    await checkReceiver(address, payer);
    return { type: 'address', address };
  }
  const code = JSON.parse(text);
  if (code?.type === qrCodeTypes.invoice) return { type: 'invoice', invoice: await readInvoice(code, payer) };
  if (code?.type === qrCodeTypes.browser) return { type: 'url', url: formatUrlData(code.value, payer) };
  throw new DataError(t('scanPayment.error.code'));
}

async function checkReceiver(text: string, { family, address: own }: Payer) {
  const address = AccountHelpers.formatAddress(text, family);
  if (!(await walletSdk.validateAddress(family, address))) {
    throw new DataError(t('scanPayment.error.wrongAddress'));
  }
  if (validateId(address, own)) throw new DataError(t('scanPayment.makePayment.error.receiver'));
}

async function readInvoice(code: object, payer: Payer): Promise<InvoiceData> {
  const { asset, balance } = payer;
  const invoice = formatInvoiceData(code);
  const { qrCodeAddress, qrCodeAmount, description, tokenId, tokenName, qrCodeCurrency } = invoice;
  const { amount } = await readAmount(qrCodeAmount, qrCodeCurrency, {
    abbr: asset.get('abbr'),
    price: asset.get('price'),
    precision: asset.get('precision'),
    currency: asset.get('currency'),
  });
  await checkReceiver(qrCodeAddress, payer);
  if (!tokenId || !tokenName) throw new DataError(t('scanPayment.error.token'));
  if (!validateId(tokenId, asset.get('id'))) {
    throw new DataError(t('scanPayment.error.wrongFamily', { tokenName: shortName(tokenName) }));
  }
  if (!new BigNumber(amount).gt(0)) throw new DataError(t('scanPayment.error.amount'));
  if (description.length > MAX_DESCRIPTION) throw new DataError(t('scanPayment.error.description'));
  if (balance !== null && new BigNumber(balance).lt(amount))
    throw new DataError(t('scanPayment.makePayment.error.amount'));
  return invoice;
}

/**
 * Matches the scheme of a URL, such as "https:". A colon before a digit doesn't count, because it separates a port, as
 * in "example.com:80".
 */
const SCHEME = /^[a-z][a-z\d+.-]*:(?!\d)/i;

/**
 * Returns the URL of a web page. Throws if the scheme isn't http or https, because a link with another scheme could
 * open another app.
 */
function formatUrlData(value: unknown, { family }: Payer): string {
  if (family !== COIN.TRX) throw new DataError(t('scanPayment.error.urlWrongFamily'));
  const text = typeof value === 'string' ? value : '';
  const url = SCHEME.test(text) ? text : `https://${text}`;
  if (!/^https?:\/\//i.test(url) || !isURL(url.toLowerCase())) throw new DataError(t('scanPayment.error.url'));
  return url;
}
