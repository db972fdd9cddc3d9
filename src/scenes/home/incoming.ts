/**
 * Handles links that open the wallet, and push notifications that the user has tapped. Anybody can send a link, so a
 * link can only open a screen. Nothing is paid or signed until the user confirms it there.
 */
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { open } from '@/navigation/open';
import { cancelOperation } from '@/navigation/pin';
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

/**
 * Opens the swap tab, which selects this pair of assets once the list of tradable pairs has loaded. A pair that can't
 * be traded is ignored.
 */
async function openSwap(pair: SwapLinkData) {
  store.dispatch(setSwapLink(pair));
  await tryPopToRoot(scenes.settingsID);
  await mergeOptions(scenes.swapScreenId, { currentTabIndex: scenes.swapTabIndex });
}

/**
 * Must be called before a link or a notification opens or closes a screen. Cancels the operation that is asking for the
 * PIN. Otherwise the user might think that the PIN is for what the link opens, and would pay something else. If the
 * wallet is locked, resolves when it is unlocked, so that no screen opens behind the lock screen.
 */
async function interrupt() {
  cancelOperation();
  await whenUnlocked();
}

/**
 * Opens the screen for a link to the wallet's own domain. The root path only shows the home screen, and unknown paths
 * open as a web page.
 */
export async function followLink(url: string) {
  await interrupt();
  await goHome();
  const { pathname, searchParams } = new URL(url);
  if (pathname.includes('/referral')) return; // `launch.ts` has stored the referral code already.
  if (pathname.includes('/qrcode')) await openInvoice(formatInvoiceData(Object.fromEntries(searchParams)));
  else if (pathname.includes('/swap')) await openSwap(formatSwapData(Object.fromEntries(searchParams)));
  // Any other page on the domain, such as a news article.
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
  if (url) {
    if (!/^https?:\/\//i.test(String(url))) return;
    await interrupt();
    await onOpenLinkOnBrowser(String(url));
  } else if (action) {
    await interrupt();
    await dismissAllModals();
    const name = String(action);
    if (Object.hasOwn(ACTIONS, name)) await ACTIONS[name]?.(data);
  }
}

/** Starts listening for links and notifications. Returns a function that stops listening. */
export function listenForLinks() {
  const report = (error: unknown) => logError('pe_incoming_link_error', error);
  const follow = (url: string) => followLink(url).catch(report);
  const endLinks = onLink(follow);
  const endPushes = onPushOpened((data) => followPush(data).catch(report));
  getInitialLink().then((url) => (url ? follow(url) : undefined), report);
  return () => {
    endLinks();
    endPushes();
  };
}
