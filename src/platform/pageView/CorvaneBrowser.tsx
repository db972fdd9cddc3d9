/**
 * On phones: the system's web view. What it says of itself is true; what comes over the bridge may come from any frame
 * within the page.
 */
import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import WebView from 'react-native-webview';
import { deviceOS } from '../device';
import { introduce } from './conversation';
import { LoadingSigns } from './LoadingSigns';
import { originOf } from './messageShapes';
import { frameScript, pageScript } from './pageScript';
import { createPhoneView } from './phoneView';
import type { CorvaneBrowserProps } from './types';

const nothing = () => <></>;
const addressOf = (url: string) => (url.startsWith('//') ? `https:${url}` : url);

/** Pages of the web, and whatever they make for frames of their own. */
const isAllowed = ({ url, isTopFrame }: { url: string; isTopFrame?: boolean }) =>
  originOf(url) !== null || url === 'about:blank' || (!isTopFrame && /^(about|blob|data):/.test(url));

/** iPhones name the cause by a number, Android by a sentence. */
const isCertificateError = ({ code, description, domain }: { code: number; description: string; domain?: string }) =>
  domain === 'NSURLErrorDomain' ? code <= -1200 && code >= -1206 : /^SSL error/.test(description) || code === -11;

export function CorvaneBrowser({ ref, ...props }: CorvaneBrowserProps) {
  const { url, visit = 0, address, devMode = false, activityIndicatorColor, progressBarColor } = props;
  const latest = useRef(props);
  const webView = useRef<WebView>(null);
  const [progress, setProgress] = useState(1);
  /** Another number makes a new view, for a page whose process has ended. */
  const [life, setLife] = useState(0);
  const [view] = useState(() =>
    createPhoneView({
      system: () => webView.current,
      tell: (name, nativeEvent) => latest.current[name]?.({ nativeEvent } as never),
      introduce: () => introduce(latest.current),
      renew: () => setLife((number) => number + 1),
    }),
  );

  useEffect(() => {
    latest.current = props;
  });
  useEffect(view.listen, []);
  useEffect(view.introduce, [address]);
  useEffect(() => {
    // To Android, a source that names the shown page is nothing new.
    if (visit > 0 && deviceOS === 'android' && view.isAt(addressOf(url))) view.handle.reload();
  }, [visit]);
  useImperativeHandle(ref, () => view.handle, []);

  const introduction = JSON.stringify(introduce(props));
  const isPage = originOf(addressOf(url)) !== null;
  return (
    <View style={styles.fill}>
      <WebView
        key={life}
        ref={webView}
        // The same address again is a new source when the method is named every second time.
        source={isPage ? { uri: addressOf(url), ...(visit % 2 === 1 && { method: 'GET' }) } : undefined}
        injectedJavaScriptBeforeContentLoaded={`if(window===top){const INTRODUCTION=${introduction};${pageScript}}else{${frameScript}}`}
        // Android runs it in the page alone, whatever one asks for.
        injectedJavaScriptBeforeContentLoadedForMainFrameOnly={false}
        onMessage={({ nativeEvent }) => view.hear(nativeEvent.data, nativeEvent.url)}
        // Others than these would be handed to whatever app takes them.
        originWhitelist={['*']}
        onShouldStartLoadWithRequest={isAllowed}
        onLoadStart={({ nativeEvent }) => deviceOS === 'android' && view.see(nativeEvent)}
        onLoadProgress={({ nativeEvent }) => setProgress(nativeEvent.progress)}
        onLoadEnd={({ nativeEvent }) => view.end(nativeEvent)}
        onError={({ nativeEvent }) => {
          const { description } = nativeEvent;
          view.fail(description, isCertificateError(nativeEvent) ? 'ssh' : undefined);
        }}
        onOpenWindow={({ nativeEvent }) => view.openWindow(nativeEvent.targetUrl)}
        onRenderProcessGone={() => view.die()}
        onContentProcessDidTerminate={() => view.die()}
        // Taken, and dropped: a page puts no files on an iPhone. On Android, PagePackage.java sees to that.
        onFileDownload={() => {}}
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
      <LoadingSigns
        isWaiting={progress < 0.2}
        progress={progress}
        activityIndicatorColor={activityIndicatorColor}
        progressBarColor={progressBarColor}
      />
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
