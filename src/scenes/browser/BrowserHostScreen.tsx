/** Connects the browser for decentralised apps with the wallet: its accounts, its lists of risky sites, and the way back. */
import { Browser } from '@browser/index';
import { getTheme } from '@ui/theme';
import { ACCOUNT_TYPE, COIN, type CoinId } from '@wallet-sdk/coins';
import { useEffect, useRef, useState } from 'react';
import { logError } from '@/config/logging';
import { appManifest } from '@/config/manifest';
import { SITE_REFS } from '@/config/siteRefs';
import { t } from '@/i18n/translator';
import { type ScreenProps, screenAs } from '@/navigation/open';
import { requestCamera } from '@/platform/camera';
import { showAlert } from '@/platform/dialogs';
import { leave, push, whenLeft } from '@/platform/navigation/navigation';
import { useVisibility } from '@/platform/navigation/useVisibility';
import { keepUpright, turnWithPhone } from '@/platform/orientation';
import { goHome, openSelectAccounts } from '@/store/openers';
import { changeCurrentAddress, setSelectedAsset } from '@/store/slices/assetControl';
import { fetchBlockedUrls, fetchHighRiskUrls } from '@/store/slices/globals';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { openAccountsStore } from '@/wallet/accountsStore';
import { statusStore } from '@/wallet/status/statusStore';
import { browserTexts } from './browserTexts';

interface Props extends ScreenProps {
  /** The page to begin with; without it, the start page. */
  dapp?: { url: string };
  /** Closing leads to the home tab, else back to the screen that opened the page. */
  goToPortfolio?: boolean;
  /** False for a single page. */
  showHeader?: boolean;
}

/** The chains that pages can sign for. */
const SIGNING: readonly number[] = [COIN.TRX, COIN.ETH];

/** Opened for a page. What lies below the browser may hold a chooser of its own. */
const CHOOSER = 'browser.chooser';

/** On Android a page can film only where the wallet may. Whether it does, the page's view asks for each site. */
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

export default function BrowserHostScreen({ componentId, goBack, dapp, goToPortfolio = true, showHeader }: Props) {
  const dispatch = useAppDispatch();
  const { currentAddress, currentMode, family, selectedAsset } = useAppSelector((state) => state.assetControl);
  const { highRiskUrls, blockedUrls } = useAppSelector((state) => state.globals);
  const [mainAddress] = useState(() => openAccountsStore().mainAddress());
  const [useBiometrics, setUseBiometrics] = useState(false);
  /** What the browser took away at its start, and the account that it chose instead. */
  const replaced = useRef<{ assetId: string; address: string; by: string }>(null);

  /** Pages get an account that can sign, where there is one. */
  async function chooseAccount() {
    const chain = SIGNING.includes(family) ? family : COIN.TRX;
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

  async function chooseForPage(chain: CoinId) {
    const options = { allowedFamily: chain, assetId: String(chain), canShowSelectFamilyList: false };
    await push(componentId, screenAs('pushed', CHOOSER, 'SelectAccounts', { ...options, hideWatchMode: true }));
    await whenLeft(CHOOSER);
  }

  /** Whoever opened the page shows again what it showed, unless the user has chosen another account meanwhile. */
  async function close() {
    if (goToPortfolio) return goHome();
    const { assetId, address, by } = replaced.current ?? {};
    if (assetId && by === currentAddress) await dispatch(setSelectedAsset(assetId, address)).catch(() => {});
    goBack();
  }
  useEffect(() => {
    dispatch(fetchHighRiskUrls());
    dispatch(fetchBlockedUrls());
    chooseAccount().catch(() => {}); // Logged where it failed.
    return () => void keepUpright();
  }, []);

  useVisibility(componentId, (isVisible) => {
    if (!isVisible) return keepUpright();
    turnWithPhone();
    setUseBiometrics(statusStore.biometry);
    askForCamera().catch((error) => logError('pe_browser_permissions_error', error));
  });

  return (
    <Browser
      siteRefs={SITE_REFS}
      url={dapp?.url}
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
      onChoiceGone={() => leave(CHOOSER)}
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
