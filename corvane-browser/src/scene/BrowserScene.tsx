/*
 * Switches between the start page and a web page, and decides which requests of the page reach the
 * wallet. `source` determines what is shown: `load` sets it, and an emptied `item.url` from the
 * parent removes it after a pause. Events of the web view update `currentUrl`, which is checked
 * against the risk lists, and are then passed to the parent. `isListening` shuts out a page that
 * is being left, and the timer in `pageTimer` spaces out the visible steps.
 */
import { IconButton } from '@ui/header';
import { Text } from '@ui/kit';
import { type ReactNode, type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { Animated, Keyboard, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { logError } from '@/config/logging';
import { writeClipboard } from '@/platform/clipboard';
import { deviceOS } from '@/platform/device';
import { isMotionReduced } from '@/platform/motion';
import { RNCorvaneBrowser } from '@/platform/pageView/RNCorvaneBrowser';
import { withScheme } from '@/platform/pageView/urls';
import { screenSize } from '@/platform/screen';
import { shareText } from '@/platform/share';
import { showToast } from '@/platform/toast';
import { useConstant } from '@/platform/useConstant';
import { useTerms, useTheme } from '../base/contexts';
import { isUrl, type SiteRef } from '../base/urls';
import { BrowserProvider } from '../bridge/BrowserProvider';
import { BrowserHeader, HEADER_HEIGHT } from '../header/BrowserHeader';
import type { ListCategory } from '../lists/BrowserListModal';
import { CategoryCards } from '../startPage/CategoryCards';
import { type KnownDapp, RecentsSection } from '../startPage/RecentsSection';
import { Store } from '../stores/history';
import {
  type BrowserProviderHandle,
  type BrowserProviderProps,
  CANCELLED,
  type PageEvent,
  type PageMetadata,
  type PageState,
} from '../types';
import { ErrorPage } from './ErrorPage';
import { RiskPage } from './RiskPage';
import { type RiskLists, riskOf } from './risks';
import { StartPage, type StartPageHandle, useCollapsing } from './StartPage';

/**
 * Commands for the parent. Going back or forward and stopping do nothing on the start page,
 * because no web view is mounted there.
 */
export interface BrowserSceneHandle {
  goBack(): void;
  goForward(): void;
  stopLoading(): void;
  submit(url: string): void;
}

export interface BrowserSceneProps
  extends RiskLists,
    Pick<
      BrowserProviderProps,
      'address' | 'family' | 'onSign' | 'onRequestAction' | 'onChooseAccount' | 'onRequestGone' | 'onRedirectToWallet'
    > {
  ref?: Ref<BrowserSceneHandle>;
  /**
   * The parent's record of the page. A URL in it opens a page from the start page, and an empty
   * one leads back there.
   */
  item: PageState;
  isLoading: boolean;
  isPortrait: boolean;
  /**
   * Counts as true if left out. A change to true starts the delay of the close button.
   */
  active?: boolean;
  siteRefs: readonly SiteRef[];
  dapps: readonly KnownDapp[];
  appVersion: string;
  showHeader?: boolean;
  /** True while the sign card covers the page. Screen readers then ignore the page. */
  isCovered: boolean;
  onSubmit: (url: string) => void;
  onLoadStart: (event: PageEvent) => void;
  onLoadEnd: (event: PageEvent) => void;
  onStateChange: (event: PageEvent) => void;
  onGetMetaData: (page: PageMetadata) => void;
  /** Called by the home button: leads from a page to the start page, and from the start page out of the browser. */
  onClose: () => void;
  onCallModal: (type: string | undefined, category: ListCategory) => void;
  /**
   * Receives failures of deleting cookies and cache. Pages that fail to load are reported through
   * `onLoadEnd` instead.
   */
  onError?: (error: unknown) => void;
}

/** Milliseconds between the user's choice of a page, or of the start page, and its appearance. */
const PAGE_DELAY = 200;
/**
 * Milliseconds in which the close button ignores taps after the browser has appeared, because such an early tap was
 * meant for the previous screen.
 */
const CLOSE_BUTTON_DELAY = 500;

export function BrowserScene({ ref, item, isLoading, isPortrait, showHeader = true, ...props }: BrowserSceneProps) {
  const { onSign, onRequestAction, onClose, onCallModal } = props;
  const { get, terms } = useTerms();
  const { browser, common } = useTheme().theme;
  const { body } = browser.container;
  const view = useRef<BrowserProviderHandle>(null);
  const startPage = useRef<StartPageHandle>(null);
  // Holds the step that is waiting: loading a submitted page, removing the page that is being
  // left, or expanding the start page.
  const pageTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  /** False while the user is leaving a page. Events and requests of that page are then ignored. */
  const isListening = useRef(false);
  /** The page that is shown or about to be shown. Null on the start page. */
  const [source, setSource] = useState<{ url: string; visit: number } | null>(null);
  /** The URL that the web view last reported. */
  const [currentUrl, setCurrentUrl] = useState('');
  // Risky URLs that the user has chosen to open anyway. They are kept in state only, so the choice
  // is forgotten when the scene unmounts.
  const [ignored, setIgnored] = useState<readonly string[]>([]);
  const [requestCount, setRequestCount] = useState(0);
  const browserMode = source !== null;

  const { highRiskUrls, blockedUrls } = props;
  const lists = { highRiskUrls, blockedUrls, ignored };
  const { hasRisk, hasBlocked } = riskOf(currentUrl, lists);
  // Holds the URL instead of a boolean, so that the effect below also runs when one risky URL
  // follows another.
  const riskyUrl = hasRisk || hasBlocked ? currentUrl : null;
  // Checks a URL at the moment of the call. Event handlers need this, because an event can carry a
  // URL that `currentUrl` doesn't contain before the next render.
  const isRisky = (url: string) => Object.values(riskOf(url, lists)).some(Boolean);
  // Judges a request by the URL it came with, not by the one last reported for the page.
  const mayAsk = (url: string) => isListening.current && !isRisky(url);

  // Shows a page without delay. `visit` makes a repeated load of the same URL distinguishable: the
  // first page gets 1, loading it again gives 2, and after a return to the start page the count
  // begins at 1 again.
  function load(url: string) {
    isListening.current = true;
    setCurrentUrl(url);
    setSource((before) => ({ url, visit: (before?.visit ?? 0) + 1 }));
  }
  // Opens a URL that the user has entered or chosen. The start page collapses first, and the page
  // follows 200 ms later. Clearing the timer lets the last of two quick choices win. An empty URL
  // only stops the current load and hides the keyboard.
  function submit(url: string) {
    if (isLoading) view.current?.stopLoading();
    Keyboard.dismiss();
    if (!url) return;
    clearTimeout(pageTimer.current);
    startPage.current?.collapse();
    pageTimer.current = setTimeout(() => {
      // React batches the state changes made in one timer callback. If the parent sets `item.url`
      // at once, it arrives together with `source`, and the effect below doesn't load the page a
      // second time.
      props.onSubmit(url);
      load(url);
    }, PAGE_DELAY);
  }
  useEffect(() => () => clearTimeout(pageTimer.current), []);

  const loadItem = useEffectEvent(load);
  // Acts only if `item.url` and the shown view disagree. While a page is open and the parent
  // merely records its next URL, neither branch applies, so the web view isn't loaded again for
  // its own navigation.
  useEffect(() => {
    if (item.url && !browserMode) {
      // Cancels a waiting expansion of the start page, which would otherwise run behind the new
      // page.
      clearTimeout(pageTimer.current);
      loadItem(item.url);
    } else if (!item.url && browserMode) {
      // Has to come before the pause, because the web view stays mounted for another 200 ms, and
      // its late events would put the old URL back.
      isListening.current = false;
      view.current?.stopLoading();
      startPage.current?.collapse(false);
      pageTimer.current = setTimeout(() => {
        setSource(null);
        setCurrentUrl('');
        // Waits once more, so the start page expands about 400 ms after `item.url` was emptied,
        // when the page has already gone.
        pageTimer.current = setTimeout(() => startPage.current?.expand(), PAGE_DELAY);
      }, PAGE_DELAY);
    }
  }, [item.url, browserMode]);

  useEffect(() => {
    // Checks the site again, because the lists of dangerous sites may arrive after the page has been loaded, and because
    // a notification may open the same dangerous URL again.
    if (source && riskyUrl !== null) view.current?.stopLoading();
  }, [riskyUrl, source]);

  // There is no dependency list, so the handle is renewed after each render and `submit` works
  // with the current props.
  useImperativeHandle(ref, () => ({
    goBack: () => view.current?.goBack(),
    goForward: () => view.current?.goForward(),
    stopLoading: () => view.current?.stopLoading(),
    submit,
  }));

  function ifListening(react: () => void) {
    if (isListening.current) react();
  }
  // Takes over the reported URL, so that redirects and links within the page go through the risk
  // check as well.
  function follow(event: PageEvent, report: (event: PageEvent) => void) {
    setCurrentUrl(event.url);
    report(event);
  }
  // A page without a URL isn't added to the history, but its metadata still reaches the parent.
  function record(page: PageMetadata) {
    const { url, title, images, description, favicons } = page;
    if (url) Store.save({ url, title, images, description, favicons, update_at: new Date().toISOString() });
    props.onGetMetaData(page);
  }
  // Opens a link meant for a new tab in this same view. The parent learns of it through
  // `onStateChange`, with the other fields of `item` carried over from the previous page.
  function openHere(url = '') {
    if (!url) return;
    const opened = withScheme(url);
    load(opened);
    props.onStateChange({ ...item, url: opened });
  }
  // The URL has to be on the ignored list when the page loads again, or the effect above would
  // stop it once more.
  function goOn() {
    setIgnored([...ignored, currentUrl]);
    load(currentUrl);
  }

  async function copy() {
    await writeClipboard(item.url);
    showToast(get('browser.copyLink'), { position: 'bottom' });
  }
  // The notice appears only if sharing ended with the link being copied. Other outcomes need no
  // message from here.
  async function share() {
    const end = await shareText({ title: item.title ?? '', message: item.url });
    if (end === 'copied') showToast(get('browser.copyLink'), { position: 'bottom' });
  }
  // Reloads the page even if deleting failed. The failure is caught here and handed to `onError`,
  // so it doesn't reach the menu's error log.
  async function clear() {
    try {
      await Promise.all([RNCorvaneBrowser.cleanCookies(), RNCorvaneBrowser.cleanCache()]);
    } catch (error) {
      props.onError?.(error);
    }
    view.current?.reload();
  }
  const logFailure = (error: unknown) => logError('browser_menu_error', error);

  const { top } = useSafeAreaInsets();
  // The screen size serves until `onLayout` reports the room that the scene really has, which is
  // smaller in a split screen, for example.
  const [size, setSize] = useState(screenSize);
  const collapsing = useCollapsing(size);
  const slide = useSlide(browserMode && !isPortrait);
  // `showHeader` matters only for pages. The start page keeps its header, which holds the URL
  // field and the close button.
  const hasHeader = !browserMode || showHeader;
  // In portrait the page starts below the inset, and below the header too if there is one. With an
  // inset of 47 and no header, it starts at 47. In landscape it starts at 0, because the header
  // slides away.
  const pageTop = showHeader && isPortrait ? top + HEADER_HEIGHT : isPortrait ? top : 0;
  return (
    <View
      aria-hidden={props.isCovered}
      style={[styles.scene, { backgroundColor: body }]}
      onLayout={({ nativeEvent: { layout } }) => setSize({ width: layout.width, height: layout.height })}
    >
      <StartPage
        ref={startPage}
        collapsing={collapsing}
        size={size}
        isPortrait={isPortrait}
        isShown={!browserMode}
        top={top}
      >
        {!browserMode && <RecentsSection dapps={props.dapps} onSubmit={submit} />}
        <CategoryCards isVisible={!browserMode} appVersion={props.appVersion} onCallModal={onCallModal} />
      </StartPage>
      {source && (
        <View style={[StyleSheet.absoluteFill, { top: pageTop, backgroundColor: body }]}>
          <BrowserProvider
            ref={view}
            url={source.url}
            visit={source.visit}
            address={props.address}
            family={props.family}
            terms={terms}
            activityIndicatorColor={common.activityIndicator}
            progressBarColor={browser.cards.line}
            devMode={false}
            hasRisk={hasRisk}
            hasBlocked={hasBlocked}
            renderRisk={() => <RiskPage isBlocked={hasBlocked} onRemove={onClose} onContinue={goOn} />}
            renderError={(error) => (
              <ErrorPage
                error={error}
                url={isUrl(currentUrl) ? currentUrl : ''}
                // The URL is unknown if a form was sent and no answer came. Then the web view is reloaded, which shows
                // the page with the form again.
                onReload={() => (isUrl(currentUrl) ? load(currentUrl) : view.current?.reload())}
                onSubmit={submit}
              />
            )}
            onSign={(request, reply, eventId) => {
              // A refused request is answered as cancelled instead of being dropped, so that the
              // asking side isn't left waiting. `reply` can be absent here, unlike in
              // `onRequestAction`.
              if (mayAsk(request.url)) onSign(request, reply, eventId);
              else reply?.(CANCELLED);
            }}
            onRequestAction={(call, reply) => {
              if (mayAsk(call.url)) onRequestAction(call, reply);
              else reply(CANCELLED);
            }}
            onChooseAccount={async (family, url) => {
              // There is no reply to send here, so a refused request simply ends without asking
              // the user for an account.
              if (mayAsk(url)) await props.onChooseAccount(family, url);
            }}
            onAsk={() => setRequestCount((count) => count + 1)}
            onRequestGone={props.onRequestGone}
            onRedirectToWallet={props.onRedirectToWallet}
            onLoadStart={({ nativeEvent }) =>
              ifListening(() => {
                follow(nativeEvent, props.onLoadStart);
                // Stops within the event itself. The effect above would do so only after the next
                // render, and more of the page would load until then.
                if (isRisky(nativeEvent.url)) view.current?.stopLoading();
              })
            }
            onLoadEnd={({ nativeEvent }) => ifListening(() => follow(nativeEvent, props.onLoadEnd))}
            onNavigationStateChange={({ nativeEvent }) => ifListening(() => follow(nativeEvent, props.onStateChange))}
            onGetMetaData={({ nativeEvent }) => ifListening(() => record(nativeEvent))}
            onOpenNewTab={({ nativeEvent }) => ifListening(() => openHere(nativeEvent.url))}
            onHistoryBack={() => ifListening(() => !item.canGoBack && onClose())}
            onError={() =>
              ifListening(() => {
                // The parent sees a failure as an ordinary end of loading, with the last known
                // URL. The error itself is displayed through `renderError`.
                view.current?.stopLoading();
                props.onLoadEnd({ url: currentUrl });
              })
            }
          />
        </View>
      )}
      {hasHeader && (
        <Animated.View
          style={[
            styles.header,
            { paddingTop: top, height: browserMode ? top + HEADER_HEIGHT : Animated.add(collapsing.headerHeight, top) },
            browserMode && { backgroundColor: body, transform: [{ translateY: slide }] },
          ]}
        >
          {!browserMode && (
            <Animated.View style={[styles.title, { top, opacity: collapsing.titleOpacity }]}>
              <Text role="heading" size="medium" weight="bold" color="browser.home.title">
                {get('browser.title')}
              </Text>
              <CloseButton active={props.active ?? true} onPress={onClose} />
            </Animated.View>
          )}
          <BrowserHeader
            value={item.url}
            browserMode={browserMode}
            requestCount={requestCount}
            onIputSubmit={submit}
            onInputFocus={() => !browserMode && startPage.current?.collapse()}
            onInputCancel={() => !browserMode && startPage.current?.expand()}
            onCopy={() => copy().catch(logFailure)}
            onShare={() => share().catch(logFailure)}
            onRemove={onClose}
            onReload={() => view.current?.reload()}
            onClear={() => clear().catch(logFailure)}
            onCallModal={onCallModal}
          />
        </Animated.View>
      )}
    </View>
  );
}

/** Animates the header out of sight in landscape, where the page fills the whole screen. */
function useSlide(isAway: boolean) {
  // Starts at the place that fits the current orientation, so nothing slides when the scene
  // mounts.
  const slide = useConstant(() => new Animated.Value(isAway ? HEADER_HEIGHT : 0));
  useEffect(() => {
    const toValue = isAway ? HEADER_HEIGHT : 0;
    // With reduced motion, the header jumps to its place instead of sliding.
    if (isMotionReduced()) return slide.setValue(toValue);
    Animated.spring(slide, { toValue, useNativeDriver: false }).start();
  }, [isAway]);
  // The animated value is the distance upwards, and the negation turns it into a `translateY`: 0
  // in place, and minus the header height when away.
  return Animated.multiply(slide, -1);
}

/**
 * Begins disabled on each mount. The button exists only on the start page, so the delay also
 * applies after a return from a web page.
 */
function CloseButton({ active, onPress }: { active: boolean; onPress: () => void }): ReactNode {
  const { get } = useTerms();
  const [isActive, setActive] = useState(false);
  useEffect(() => {
    // Disables the button immediately, so that the next appearance starts with the full delay
    // again.
    if (!active) return setActive(false);
    const timer = setTimeout(() => setActive(true), CLOSE_BUTTON_DELAY);
    return () => clearTimeout(timer);
  }, [active]);
  return (
    <IconButton
      name="close"
      size={20}
      padding={12}
      color="browser.home.title"
      aria-label={get('buttons.close')}
      disabled={!isActive}
      onPress={onPress}
      testID="browser-close-btn"
    />
  );
}

/**
 * In a browser, web pages can scroll the elements around their iframe with `scrollIntoView`, even if the overflow of
 * these elements is hidden. A page could move the wallet's URL field out of sight that way, and draw one with a false
 * URL in its place. An element with `clip` can't be scrolled. React Native doesn't know `clip`.
 */
const OVERFLOW = (deviceOS === 'web' ? 'clip' : 'hidden') as 'hidden';

/**
 * The header lies over the page and aligns its content to the bottom, so the URL field follows the
 * lower edge while the header collapses. The title is positioned separately, so the field doesn't
 * push it.
 */
const styles = StyleSheet.create({
  scene: { flex: 1, overflow: OVERFLOW },
  header: { position: 'absolute', top: 0, left: 0, right: 0, zIndex: 10, justifyContent: 'flex-end' },
  title: {
    position: 'absolute',
    left: 16,
    right: 4,
    height: 60,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
});
