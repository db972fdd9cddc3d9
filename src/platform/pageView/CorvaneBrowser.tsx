/**
 * The page view on phones, based on the phone's web view. Events of the web view can be trusted. Messages from the page
 * can't, because any iframe inside the page may send them, too.
 */
import { useEffect, useImperativeHandle, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import WebView from 'react-native-webview';
import { deviceOS } from '../device';
import { observedValue } from '../observedValue';
import { useConstant } from '../useConstant';
import { introduce } from './conversation';
import { LoadingSigns } from './LoadingSigns';
import { originOf } from './messageShapes';
import { frameScript, pageScript } from './pageScript';
import { createPhoneView, type Sight } from './phoneView';
import type { CorvaneBrowserProps } from './types';
import { isSameUrl } from './urls';

const nothing = () => <></>;

/**
 * Allows only http and https URLs in the page itself. Iframes inside the page may also use `about:`, `blob:` and
 * `data:` URLs, with which pages fill their iframes.
 */
const isAllowed = ({ url, isTopFrame }: { url: string; isTopFrame?: boolean }) =>
  originOf(url) !== null || url === 'about:blank' || (!isTopFrame && /^(about|blob|data):/.test(url));

/**
 * Whether a page failed to load because its certificate can't be trusted. iPhones report this as an error code, Android
 * mostly as a description.
 */
const isCertificateError = ({ code, description, domain }: { code: number; description: string; domain?: string }) =>
  domain === 'NSURLErrorDomain' ? code <= -1200 && code >= -1206 : /^SSL error/.test(description) || code === -11;

export function CorvaneBrowser({ ref, ...props }: CorvaneBrowserProps) {
  const { url, visit = 0, address, devMode = false, activityIndicatorColor, progressBarColor } = props;
  const latest = useConstant(() => observedValue(props));
  const { get: webView, set: setWebView } = useConstant(() => observedValue<WebView | null>(null));
  const [progress, setProgress] = useState(1);
  const [sight, setSight] = useState<Sight>('waiting');
  const isHidden = sight !== 'page';
  const [source, setSource] = useState<{ uri: string; method?: 'GET' }>();
  const view = useConstant(() =>
    createPhoneView({
      isAndroid: deviceOS === 'android',
      setSight,
      endProgress: () => setProgress(1),
      system: webView,
      emit: (name, nativeEvent) => latest.get()[name]?.({ nativeEvent } as never),
      introduce: () => introduce(latest.get()),
      // The web view ignores a source that hasn't changed, and a URL that it is loading already. So if a URL is opened
      // again, `method` is set every other time, and the scheme is in capital letters, which the web view doesn't
      // recognise.
      load: (next) =>
        setSource((before) => ({
          uri: before && isSameUrl(before.uri, next) ? next.replace(/^\w+/, (scheme) => scheme.toUpperCase()) : next,
          ...(!before?.method && { method: 'GET' }),
        })),
      unload: () => setSource(undefined),
    }),
  );

  useEffect(() => latest.set(props));
  useEffect(view.listen, []);
  useEffect(() => view.introduce(introduce({ address, devMode })), [address, devMode]);
  useEffect(() => view.open(url, visit), [url, visit]);
  useImperativeHandle(ref, () => view.handle, []);

  const signs = (
    <LoadingSigns
      isWaiting={sight === 'waiting' || progress < 0.2}
      progress={progress}
      activityIndicatorColor={activityIndicatorColor}
      progressBarColor={progressBarColor}
    />
  );
  // A web view without a source would load an empty page and add it to its history.
  if (!source) return signs;
  const introduction = JSON.stringify(introduce(props));
  return (
    <View style={styles.fill}>
      {/* Android passes touches to a native view even if its own style forbids that, so this view keeps them. It must not
          be collapsible: React Native would otherwise move the web view when the style changes, which removes the page. */}
      <View collapsable={false} aria-hidden={isHidden} style={[styles.fill, isHidden && styles.hidden]}>
        <WebView
          ref={setWebView}
          source={source}
          injectedJavaScriptBeforeContentLoaded={`if(window===top){const INTRODUCTION=${introduction};${pageScript}}else{${frameScript}}`}
          // On iPhones, false also injects the script into the page's iframes. Android ignores this property and injects
          // it only into the page itself.
          injectedJavaScriptBeforeContentLoadedForMainFrameOnly={false}
          onMessage={({ nativeEvent }) => view.receive(nativeEvent.data, nativeEvent.url, nativeEvent)}
          // The library opens URLs that aren't on this list in other apps. So the list contains all URLs, and `isAllowed`
          // decides which ones may load.
          originWhitelist={['*']}
          onShouldStartLoadWithRequest={(request) => {
            const isStarting = isAllowed(request);
            // The previous page stays, for example if the opened URL redirects to another app. Android doesn't say whether
            // the URL is that of an iframe, but reports the end of the load with `onLoadProgress`.
            if (!isStarting && request.isTopFrame) view.ignoreLoad();
            return isStarting;
          }}
          // Android reports a page that has begun, an iPhone a URL that it requests.
          onLoadStart={({ nativeEvent }) => view[deviceOS === 'android' ? 'see' : 'begin'](nativeEvent)}
          onLoadProgress={({ nativeEvent }) => {
            setProgress(nativeEvent.progress);
            view.advance(nativeEvent);
          }}
          onLoad={({ nativeEvent }) => view.end(nativeEvent)}
          onError={({ nativeEvent }) => {
            view.fail(nativeEvent, nativeEvent.description, isCertificateError(nativeEvent) ? 'ssh' : undefined);
          }}
          onOpenWindow={({ nativeEvent }) => view.openWindow(nativeEvent.targetUrl)}
          onRenderProcessGone={() => view.die()}
          onContentProcessDidTerminate={() => view.die()}
          // Ignores downloads, so that no page can store files on an iPhone. On Android, PagePackage.java prevents
          // downloads.
          onFileDownload={view.ignoreLoad}
          renderLoading={nothing}
          renderError={nothing}
          userAgent={props.userAgent}
          cacheEnabled={props.cacheEnabled}
          incognito={props.incognito}
          webviewDebuggingEnabled={devMode}
          allowsInlineMediaPlayback
          thirdPartyCookiesEnabled={false}
          saveFormDataDisabled
          style={styles.fill}
        />
      </View>
      {signs}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, hidden: { opacity: 0, pointerEvents: 'none' } });
