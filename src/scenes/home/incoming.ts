/**
 * Links into the wallet, and notifications that the user opened. Whoever sends them may have a screen opened, and nothing
 * more: what it shows is for the user to confirm.
 */
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { open } from '@/navigation/open';
import { scenes } from '@/navigation/scenes';
import { showAlert } from '@/platform/dialogs';
import { getInitialLink, onLink } from '@/platform/links';
import { dismissAllModals, mergeOptions, whenUnlocked } from '@/platform/navigation/navigation';
import { onPushOpened, type PushData } from '@/platform/push';
import { goHome, onOpenLinkOnBrowser, openBalance, tryPopToRoot } from '@/store/openers';
import { setSwapLink } from '@/store/slices/swap';
import { store } from '@/store/store';
import {
  formatInvoiceData,
  formatSwapData,
  type InvoiceData,
  MAX_DESCRIPTION,
  type SwapLinkData,
} from '@/utils/invoice';
import { shortName } from '@/utils/texts';

const TRX_ID = '1';

const isPayable = (invoice: InvoiceData) => Object.values(invoice).every(Boolean) && Number(invoice.qrCodeAmount) > 0;

const hasAsset = (id: string) => store.getState().portfolio.list.some((row) => row.id === id);

async function openInvoice(invoice: InvoiceData) {
  const refuse = (message: string) => showAlert({ title: t('settings.warning'), message });
  const { tokenId, tokenName, description } = invoice;
  if (!tokenId || !isPayable(invoice)) refuse(t('scanPayment.QRScanner.invalidQrCode'));
  else if (description.length > MAX_DESCRIPTION) refuse(t('scanPayment.error.description'));
  else if (!hasAsset(tokenId)) refuse(t('scanPayment.QRScanner.tokenNotFound', { tokenName: shortName(tokenName) }));
  else if (await openBalance({ id: tokenId })) open('QRCodePayment', invoice);
}

/** The swap screen takes the pair once it is offered; one that isn't changes nothing. */
async function openSwap(pair: SwapLinkData) {
  store.dispatch(setSwapLink(pair));
  await tryPopToRoot(scenes.settingsID);
  await mergeOptions(scenes.swapScreenId, { currentTabIndex: scenes.swapTabIndex });
}

/** The link lies on the wallet's own domain. One without a path shows the home screen, any other one is a page. */
export async function followLink(url: string) {
  // Nothing is opened behind the lock.
  await whenUnlocked();
  await goHome();
  const { pathname, searchParams } = new URL(url);
  if (pathname.includes('/referral')) return; // Its code was taken at the start.
  if (pathname.includes('/qrcode')) await openInvoice(formatInvoiceData(Object.fromEntries(searchParams)));
  else if (pathname.includes('/swap')) await openSwap(formatSwapData(Object.fromEntries(searchParams)));
  // The maker's other pages.
  else if (pathname !== '/') await onOpenLinkOnBrowser(url);
}

const textOf = (value: unknown) => (typeof value === 'string' ? value : '');

const ACTIONS: Readonly<Record<string, (data: PushData) => Promise<void>>> = {
  signal: () => mergeOptions(scenes.feedScreenID, { currentTabIndex: scenes.notificationTabIndex }),
  async votes() {
    await goHome();
    if (await openBalance({ id: TRX_ID })) open('votes');
  },
  async swap({ baseToken, quoteToken }) {
    await goHome();
    await openSwap({ baseToken: textOf(baseToken), quoteToken: textOf(quoteToken) });
  },
};

export async function followPush(data: PushData) {
  const { url, action } = data;
  await whenUnlocked();
  if (url) {
    if (/^https?:\/\//i.test(String(url))) await onOpenLinkOnBrowser(String(url));
  } else if (action) {
    await dismissAllModals();
    const name = String(action);
    if (Object.hasOwn(ACTIONS, name)) await ACTIONS[name]?.(data);
  }
}

/** Answers the function that ends it. */
export function listenToOutside() {
  const report = (error: unknown) => logError('pe_incoming_link_error', error);
  const follow = (url: string) => followLink(url).catch(report);
  const endLinks = onLink(follow);
  const endPushes = onPushOpened((data) => followPush(data).catch(report));
  getInitialLink().then((url) => (url ? follow(url) : undefined));
  return () => {
    endLinks();
    endPushes();
  };
}
