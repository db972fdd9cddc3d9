import type { Theme } from '@ui/theme';
import type { CoinId } from '@wallet-sdk/coins';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { useIsPortrait } from '@/platform/useIsPortrait';
import { TermsContextProvider, ThemeContextProvider, useTheme } from '../base/contexts';
import type { TermTree } from '../base/terms';
import { checkAndParseSiteRef, isListed, type SiteRef } from '../base/urls';
import { BrowserListModal, type ListCategory } from '../lists/BrowserListModal';
import { BrowserScene, type BrowserSceneHandle, type BrowserSceneProps } from '../scene/BrowserScene';
import { ethProvider } from '../sign/ethProvider';
import { SignCard } from '../sign/SignCard';
import type { KnownDapp } from '../startPage/RecentsSection';
import { votesStore } from '../startPage/votesStore';
import { Bookmarks } from '../stores/bookmarks';
import { State } from '../stores/tabs';
import type { DappRequest, PageState, ReplyToPage, SignCardHandle } from '../types';
import { BrowserFooter } from './BrowserFooter';

export interface BrowserProps {
  /** URL of the first page. Without it, the browser opens its start page. */
  url?: string;
  /** Another object each time the caller opens `url`. If it changes, the browser loads `url`, even the same one again. */
  opening?: object;
  /** Address and chain of the current account. */
  address: string;
  family?: CoinId;
  /** The wallet's main TRON address. The user's votes for sites are stored under this address. */
  mainAddress?: string | null;
  siteRefs?: readonly SiteRef[];
  dapps?: readonly KnownDapp[];
  addresses?: readonly string[];
  highRiskUrls?: readonly string[];
  blockedUrls?: readonly string[];
  /** Texts and colours that replace the browser's own, section by section. */
  terms?: TermTree;
  theme?: Partial<Theme>;
  useBiometrics?: boolean;
  onRequestBiometrics?: () => Promise<string>;
  appVersion: string;
  /** False hides the header, for callers that show only a single page. The home button then closes the browser. */
  showHeader?: boolean;
  onClose?: () => void;
  onEventDispatch: (event: { type: 'changeAccount'; payload: PageState }) => void;
  onSign?: (request: DappRequest, reply: ReplyToPage | null) => void;
  /**
   * Called when a page asks for an account of another chain. Lets the user choose an account. Resolves when the user is
   * back, whether or not an account was chosen.
   */
  onChooseAccount: (family: CoinId) => Promise<void>;
  /** Called when the page that asked for an account is gone, so that the account chooser can be closed. */
  onChoiceGone?: () => void;
}

/**
 * The browser for decentralised apps. Shows one page at a time, and asks the user before it signs anything for a page.
 */
export const Browser = ({ terms, theme, ...props }: BrowserProps) => (
  <Provider store={votesStore}>
    <ThemeContextProvider initState={theme}>
      <TermsContextProvider initState={terms}>
        <Shell {...props} />
      </TermsContextProvider>
    </ThemeContextProvider>
  </Provider>
);

const NO_LIST = { isVisible: false, type: '' };

type ShownPage = Pick<BrowserSceneProps, 'onSubmit' | 'onLoadStart' | 'onLoadEnd' | 'onStateChange' | 'onGetMetaData'>;

function Shell({ url = '', address, family, siteRefs = [], dapps = [], showHeader = true, ...props }: BrowserProps) {
  const { opening, highRiskUrls, blockedUrls, onClose, onEventDispatch } = props;
  const scene = useRef<BrowserSceneHandle>(null);
  const card = useRef<SignCardHandle>(null);
  const isPortrait = useIsPortrait();
  const { left, right } = useSafeAreaInsets();
  const { body } = useTheme().theme.browser.container;
  const [isLoading, setLoading] = useState(false);
  const [item, setItem] = useState<PageState>(() => ({
    title: null,
    url,
    favicons: [],
    images: [],
    description: null,
    position: null,
    canGoBack: false,
    canGoForward: false,
    isBookmark: Bookmarks.isBookmark(url),
    isLoading: false,
    hasRisk: isListed(highRiskUrls, url),
  }));
  const [modal, setModal] = useState<{ isVisible: boolean; type: string; category?: ListCategory }>(NO_LIST);
  /**
   * URL of the page whose request the sign card shows. May differ from `item.url`: while the next page is loading, the
   * previous page is still there and can send requests.
   */
  const [asker, setAsker] = useState('');
  const [isCovered, setCovered] = useState(false);
  const browserMode = item.url !== '';
  // Creates an empty tab in the database if there is none.
  useEffect(() => void State.init(), []);

  /**
   * Updates the state of the page. A new URL also changes whether the page is a favourite and whether it is dangerous.
   */
  function update(changes: Partial<PageState> & { url: string }) {
    const marks = {
      isBookmark: Bookmarks.isBookmark(changes.url),
      hasRisk: isListed(highRiskUrls, changes.url),
    };
    setItem((before) => ({ ...before, ...changes, ...marks }));
  }
  const withRef = <Page extends { url: string }>(page: Page) => ({
    ...page,
    url: checkAndParseSiteRef(page.url, siteRefs),
  });
  const shownPage: ShownPage = {
    onSubmit(submitted) {
      update(withRef({ url: submitted }));
      setLoading(true);
    },
    onLoadStart(event) {
      // Cancels the request on the sign card, because the page that made the request is gone.
      card.current?.cancel();
      update(withRef(event));
      setLoading(true);
    },
    onLoadEnd(event) {
      update(withRef(event));
      setLoading(false);
    },
    onStateChange: update,
    onGetMetaData: (page) => update(withRef(page)),
  };

  function goHome() {
    card.current?.cancel();
    setItem((before) => ({ ...before, url: '', isBookmark: false, canGoBack: false, canGoForward: false }));
    setLoading(false);
    if (!browserMode || !showHeader) onClose?.();
  }
  useBackKey(() => (browserMode && item.canGoBack ? scene.current?.goBack() : goHome()));

  const latestOpening = useRef(opening);
  useEffect(() => {
    if (opening === latestOpening.current) return;
    latestOpening.current = opening;
    // A notification has opened a page. Cancels the earlier page's request at once, because the new page may load
    // slowly, and the user might enter the PIN meanwhile.
    card.current?.cancel();
    scene.current?.submit(url);
  }, [url, opening]);

  function toggleBookmark() {
    const { url: id, title, description, favicons, images, isBookmark } = item;
    if (!id) return;
    if (isBookmark) Bookmarks.remove(id);
    else Bookmarks.save({ id, url: id, title: title ?? '', description: description ?? '', favicons, images });
    setItem((before) => ({ ...before, isBookmark: !isBookmark }));
  }

  return (
    // In landscape, the phone's notch is beside the page and needs room.
    <View style={[styles.shell, { backgroundColor: body, paddingLeft: left, paddingRight: right }]}>
      <BrowserScene
        ref={scene}
        {...shownPage}
        isCovered={isCovered}
        item={item}
        isLoading={isLoading}
        isPortrait={isPortrait}
        address={address}
        family={family}
        siteRefs={siteRefs}
        dapps={dapps}
        highRiskUrls={highRiskUrls}
        blockedUrls={blockedUrls}
        appVersion={props.appVersion}
        showHeader={showHeader}
        onClose={goHome}
        onCallModal={(type = '', category) => setModal({ isVisible: true, type, category })}
        onSign={(request, reply) => {
          setAsker(request.url);
          props.onSign?.(request, reply);
          void card.current?.trySign(request, reply);
        }}
        onRequestAction={(call, reply) => {
          setAsker(call.url);
          if (card.current) void ethProvider.resolve(address, call, reply, card.current.trySign);
        }}
        onChooseAccount={props.onChooseAccount}
        onRequestGone={() => {
          card.current?.cancel();
          props.onChoiceGone?.();
        }}
        onRedirectToWallet={() => onClose?.()}
      />
      {isPortrait && (
        <BrowserFooter
          isCovered={isCovered}
          family={family}
          browserMode={browserMode}
          canGoBack={item.canGoBack}
          canGoForward={item.canGoForward}
          isLoading={isLoading}
          isBookmark={item.isBookmark}
          onGoBack={() => scene.current?.goBack()}
          onGoForward={() => scene.current?.goForward()}
          onIconPress={goHome}
          onBookmark={toggleBookmark}
          onChangeAccountPress={() => onEventDispatch({ type: 'changeAccount', payload: item })}
        />
      )}
      <SignCard
        ref={card}
        address={address}
        isPortrait={isPortrait}
        hasRisk={isListed(highRiskUrls, asker)}
        onCover={setCovered}
        useBiometrics={props.useBiometrics}
        requestBiometrics={props.onRequestBiometrics}
      />
      <BrowserListModal
        isVisible={modal.isVisible}
        type={modal.type}
        category={modal.category}
        mainAddress={props.mainAddress ?? null}
        onClose={() => setModal((before) => ({ ...before, isVisible: false }))}
        onRequestOpen={(chosen) => scene.current?.submit(chosen)}
      />
    </View>
  );
}

const styles = StyleSheet.create({ shell: { flex: 1 } });
