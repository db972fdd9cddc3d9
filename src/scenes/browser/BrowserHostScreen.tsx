/**
 * Shows the browser for decentralised apps. Gives the browser the selected account and the lists of dangerous sites,
 * and decides which screen follows when the browser closes.
 */
import { Browser } from '@browser/index';
import { getTheme } from '@ui/theme';
import { ACCOUNT_TYPE, COIN, type CoinId } from '@wallet-sdk/coins';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { logError } from '@/config/logging';
import { appManifest } from '@/config/manifest';
import { SITE_REFS } from '@/config/siteRefs';
import { t } from '@/i18n/translator';
import { type ScreenProps, screenAs } from '@/navigation/open';
import { requestCamera } from '@/platform/camera';
import { showAlert } from '@/platform/dialogs';
import { leave, push, whenLeft, whenUncovered } from '@/platform/navigation/navigation';
import { useVisibility } from '@/platform/navigation/useVisibility';
import { lockPortrait, unlockRotation } from '@/platform/orientation';
import { useConstant } from '@/platform/useConstant';
import { goHome, openSelectAccounts } from '@/store/openers';
import { changeCurrentAddress, setSelectedAsset } from '@/store/slices/assetControl';
import { fetchBlockedUrls, fetchHighRiskUrls } from '@/store/slices/globals';
import { store, useAppDispatch, useAppSelector } from '@/store/store';
import { openAccountsStore } from '@/wallet/accountsStore';
import { statusStore } from '@/wallet/status/statusStore';
import { browserTexts } from './browserTexts';

interface Props extends ScreenProps {
  /** URL of the first page. If it is undefined, the browser opens its start page. */
  dapp?: { url: string };
  /**
   * True if closing the browser leads to the home screen. False if it leads back to the screen that opened the browser.
   */
  goToPortfolio?: boolean;
  /** False hides the browser's header. Used when the browser shows only a single page. */
  showHeader?: boolean;
}

/** Ids of the chains on which web pages can request signatures. */
const SIGNING_CHAINS: readonly number[] = [COIN.TRX, COIN.ETH];

/**
 * Screen id of the account chooser that is opened for a web page. Differs from the usual id, because a screen below the
 * browser may have an account chooser open, too.
 */
const CHOOSER_ID = 'browser.chooser';

/**
 * Asks for the permission to use the camera. On Android, web pages can use the camera only if the wallet has this
 * permission. The web view still asks the user for each site.
 */
async function askForCamera(): Promise<void> {
  if ((await requestCamera()) !== 'denied') return;
  const ask = () => askForCamera().catch((error) => logError('pe_browser_permissions_request_camera_error', error));
  showAlert({
    title: t('browser.permissions.camera.title'),
    message: t('browser.permissions.camera.message'),
    buttons: [
      { text: t('browser.permissions.buttons.cancel') },
      { text: t('browser.permissions.buttons.request'), onPress: ask },
    ],
  });
}

const logRotation = (error: unknown) => logError('pe_browser_rotation_error', error);
const allowRotation = () => void unlockRotation().catch(logRotation);
const keepPortrait = () => void lockPortrait().catch(logRotation);

export default function BrowserHostScreen({ componentId, goBack, dapp, goToPortfolio = true, showHeader }: Props) {
  const dispatch = useAppDispatch();
  const { currentAddress, currentMode, family, selectedAsset } = useAppSelector((state) => state.assetControl);
  const { highRiskUrls, blockedUrls } = useAppSelector((state) => state.globals);
  // The wallet's oldest account, which can't be deleted.
  const mainAddress = useConstant(() => openAccountsStore().mainAddress());
  const [useBiometrics, setUseBiometrics] = useState(false);
  /**
   * The asset and the account that were selected before the browser opened. `by` is the account that the browser
   * selected instead. Null if the selection didn't change.
   */
  const replaced = useRef<{ assetId: string; address: string; by: string }>(null);

  /** Selects an account that can sign for web pages, if the user has one. */
  async function chooseAccount() {
    const chain = SIGNING_CHAINS.includes(family) ? family : COIN.TRX;
    const isOfChain = currentAddress !== null && chain === family;
    if (isOfChain && currentMode !== ACCOUNT_TYPE.READONLY) return;
    const store = openAccountsStore();
    const [signing] = store.getAddressesWithoutWatchMode(chain);
    const assetId = selectedAsset.get('id');
    const by = signing ?? store.filterByFamily(chain).records[0]?.address;
    if (assetId && currentAddress && by) replaced.current = { assetId, address: currentAddress, by };
    if (!isOfChain) await dispatch(setSelectedAsset(String(chain), signing));
    else if (signing) await dispatch(changeCurrentAddress(signing, chain));
  }

  /** The latest request of a web page for an account. Older requests are ignored. Null once the page is gone. */
  const waiting = useRef<object>(null);
  async function chooseForPage(chain: CoinId) {
    const request = {};
    waiting.current = request;
    // Waits if the user is already choosing an account from the browser's footer. If the chosen account is on the right
    // chain, the page gets that account, and the user isn't asked a second time.
    await whenUncovered(componentId);
    if (waiting.current !== request || store.getState().assetControl.family === chain) return;
    const options = { allowedFamily: chain, assetId: String(chain), canShowSelectFamilyList: false };
    await push(componentId, screenAs('pushed', CHOOSER_ID, 'SelectAccounts', { ...options, hideWatchMode: true }));
    await whenLeft(CHOOSER_ID);
  }

  /**
   * Closes the browser. Selects the earlier asset and account again, so that the screen below shows them as before. If
   * the user has chosen another account in the meantime, that account stays selected.
   */
  async function close() {
    if (goToPortfolio) return goHome();
    const { assetId, address, by } = replaced.current ?? {};
    if (assetId && by === currentAddress) await dispatch(setSelectedAsset(assetId, address)).catch(() => {});
    void goBack();
  }

  const chooseFirst = useEffectEvent(() => void chooseAccount().catch(() => {})); // The error has been logged already.
  useEffect(() => {
    void dispatch(fetchHighRiskUrls());
    void dispatch(fetchBlockedUrls());
    chooseFirst();
    askForCamera().catch((error) => logError('pe_browser_permissions_error', error));
    return keepPortrait;
  }, [dispatch]);

  useVisibility(componentId, (isVisible) => {
    if (!isVisible) return keepPortrait();
    allowRotation();
    setUseBiometrics(statusStore.biometry);
  });

  return (
    <Browser
      siteRefs={SITE_REFS}
      url={dapp?.url}
      opening={dapp}
      address={currentAddress ?? ''}
      family={family}
      terms={browserTexts()}
      theme={getTheme()}
      highRiskUrls={highRiskUrls}
      blockedUrls={blockedUrls}
      mainAddress={mainAddress}
      useBiometrics={useBiometrics}
      onRequestBiometrics={() => statusStore.getEncryptedPin()}
      appVersion={appManifest.version}
      showHeader={showHeader}
      onClose={close}
      onChooseAccount={chooseForPage}
      onChoiceGone={() => {
        waiting.current = null;
        void leave(CHOOSER_ID);
      }}
      onEventDispatch={() =>
        openSelectAccounts({
          hideWatchMode: true,
          canShowSelectFamilyList: true,
          canGoBack: Boolean(currentAddress),
          assetId: String(COIN.TRX),
          isBrowser: true,
          currentAddress: currentAddress ?? undefined,
        })
      }
    />
  );
}
