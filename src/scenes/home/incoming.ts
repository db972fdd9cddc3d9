/**
 * Links into the wallet, and notifications that the user opened. Whoever sends them may have a screen opened, and nothing
 * more: what it shows is for the user to confirm.
 */
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { showAlert } from '@/platform/dialogs';
import { initialLink, onLink } from '@/platform/links';
import {
  currentLayout,
  dismissAllModals,
  mergeOptions,
  popToRoot,
  subscribeLayout,
} from '@/platform/navigation/navigation';
import { onPushOpened, type PushData } from '@/platform/push';
import { formatInvoiceData, type InvoiceData } from '@/utils/invoice';
import { scenes } from '../scenes';

const TRX_ID = '1';

/** Where they may lead. */
export interface Roads {
  hasAsset: (id: string) => boolean;
  /** The action runs once the asset's balance is shown. */
  openBalance: (asset: { id: string }, props: { actionNavigate: () => void }) => void;
  balanceNavigate: (action: string, props?: object) => void;
  onOpenLinkOnBrowser: (url: string) => Promise<void>;
}

/** Nothing is opened behind the lock. */
const unlocked = () =>
  new Promise<void>((resolve) => {
    const look = () => {
      if (currentLayout().overlays.length > 0) return;
      end();
      resolve();
    };
    const end = subscribeLayout(look);
    look();
  });

async function goHome() {
  await dismissAllModals();
  await mergeOptions(scenes.homeId, { currentTabIndex: scenes.homeTabIndex });
  await popToRoot(scenes.homeId).catch(() => {}); // It is there already.
}

const isPayable = (invoice: InvoiceData) => Object.values(invoice).every(Boolean) && Number(invoice.qrCodeAmount) > 0;

function openInvoice(invoice: InvoiceData, { hasAsset, openBalance, balanceNavigate }: Roads) {
  const refuse = (message: string) => showAlert({ title: t('settings.warning'), message });
  const { tokenId, tokenName } = invoice;
  if (!tokenId || !isPayable(invoice)) refuse(t('scanPayment.QRScanner.invalidQrCode'));
  else if (!hasAsset(tokenId)) refuse(t('scanPayment.QRScanner.tokenNotFound', { tokenName }));
  else openBalance({ id: tokenId }, { actionNavigate: () => balanceNavigate('qrCodePayment', invoice) });
}

/** The link lies on the wallet's own domain. One that leads nowhere shows the home screen. */
export async function followLink(url: string, roads: Roads) {
  await unlocked();
  await goHome();
  const { pathname, searchParams } = new URL(url);
  if (pathname.includes('/referral')) return; // Its code was taken at the start.
  if (pathname.includes('/qrcode')) openInvoice(formatInvoiceData(Object.fromEntries(searchParams)), roads);
}

const ACTIONS: Readonly<Record<string, (roads: Roads) => Promise<void>>> = {
  signal: () => mergeOptions(scenes.feedScreenID, { currentTabIndex: scenes.notificationTabIndex }),
  async votes({ openBalance, balanceNavigate }) {
    await goHome();
    openBalance({ id: TRX_ID }, { actionNavigate: () => balanceNavigate('votes') });
  },
};

export async function followPush({ url, action }: PushData, roads: Roads) {
  await unlocked();
  if (url) {
    if (/^https?:\/\//i.test(String(url))) await roads.onOpenLinkOnBrowser(String(url));
  } else if (action) {
    await dismissAllModals();
    const name = String(action);
    if (Object.hasOwn(ACTIONS, name)) await ACTIONS[name]?.(roads);
  }
}

/** Answers the function that ends it. */
export function listenToOutside(roads: Roads) {
  const report = (error: unknown) => logError('pe_incoming_link_error', error);
  const follow = (url: string) => followLink(url, roads).catch(report);
  const endLinks = onLink(follow);
  const endPushes = onPushOpened((data) => followPush(data, roads).catch(report));
  initialLink().then((url) => (url ? follow(url) : undefined));
  return () => {
    endLinks();
    endPushes();
  };
}
