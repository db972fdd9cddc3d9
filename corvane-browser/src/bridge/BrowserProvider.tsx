/**
 * Shows a web page, covers it with a warning or an error when necessary, and passes the page's requests to the sign
 * card.
 */

import { COIN } from '@wallet-sdk/coins';
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isPinAsked } from '@/platform/navigation/navigation';
import { CorvaneBrowser } from '@/platform/pageView/CorvaneBrowser';
import type { CorvaneBrowserHandle } from '@/platform/pageView/types';
import { useConstant } from '@/platform/useConstant';
import { isJSON } from '../base/formats';
import { findTerm } from '../base/terms';
import { isUrl } from '../base/urls';
import type { BrowserProviderHandle, BrowserProviderProps, PageError } from '../types';
import { createRequestDesk } from './requestDesk';

/** Converts data to the text of a message to the page, by the type of the message. @public */
export const postMessageTypes: Record<string, (data: unknown) => string> = {
  json: (data) => JSON.stringify(data),
  raw: (data) => data as string,
};

const nothing = () => null;

export function BrowserProvider({ ref, ...props }: BrowserProviderProps & { ref?: Ref<BrowserProviderHandle> }) {
  const { url, visit, family, style, terms = {}, renderError, renderRisk = nothing, ...rest } = props;
  const { hasRisk = false, hasBlocked = false } = props;
  // The browser signs only for TRON and Ethereum. An account of another chain is hidden from pages, because its address
  // may look like a TRON or Ethereum address.
  const address = family === undefined || family === COIN.TRX || family === COIN.ETH ? props.address : '';
  const view = useRef<CorvaneBrowserHandle>(null);
  /** The URL that the web view reported for its last load or navigation. */
  const currentUrl = useRef(url);
  const [failure, setFailure] = useState<{ error: PageError; url: string; visit?: number } | null>(null);
  /** The visit after which the web view has shown another page, for example because the user went back. */
  const [pastVisit, setPastVisit] = useState<{ url: string; visit?: number } | null>(null);
  const [renderCallback, setRenderCallback] = useState<(() => void) | null>(null);

  // Opening another URL, or the same URL again, clears the error.
  const failed = failure?.url === url && failure.visit === visit ? failure.error : null;
  const isPast = pastVisit?.url === url && pastVisit.visit === visit;
  const error = isUrl(url) || isPast ? failed : { message: findTerm(terms, 'browser.invalidUrl') };
  const isCovered = error !== null || hasRisk || hasBlocked;

  const latest = useRef({ ...props, address, isCovered });
  const desk = useConstant(() =>
    createRequestDesk({
      host: () => latest.current,
      url: () => currentUrl.current,
      // While the PIN screen covers the wallet, requests are refused, even those that the user has allowed to be signed
      // automatically.
      isCovered: () => latest.current.isCovered || isPinAsked(),
      postSign: (id, reply) => view.current?.postSign(id, JSON.stringify(reply)),
      postAction: (id, reply) => view.current?.postAction(id, JSON.stringify(reply)),
      tellAsking(isAsking) {
        view.current?.tellAsking(isAsking);
        if (isAsking) latest.current.onAsk?.();
      },
      whenRendered: (next) => setRenderCallback(() => next),
    }),
  );

  useEffect(() => {
    latest.current = { ...props, address, isCovered };
  });
  // Calls the function that `whenRendered` received, after the next render. By then the page's current URL has been
  // checked against the lists of dangerous sites.
  useEffect(() => renderCallback?.(), [renderCallback]);
  useEffect(() => {
    if (isCovered) desk.close();
  }, [isCovered]);
  useEffect(() => desk.pageChanged, []);

  useImperativeHandle(ref, (): BrowserProviderHandle => {
    const afresh = (command: 'goBack' | 'goForward' | 'reload') => () => {
      setFailure(null);
      view.current?.[command]();
    };
    return {
      goBack: afresh('goBack'),
      goForward: afresh('goForward'),
      reload: afresh('reload'),
      stopLoading: () => (view.current ? view.current.stopLoading() : setFailure(null)),
      postMessage(data, type = 'json') {
        const convert = postMessageTypes[type];
        if (!convert) throw new Error('Type not found!');
        if (view.current) view.current.postMessage(convert(data));
        else setFailure(null);
      },
      postSign: (id, reply) => (view.current ? view.current.postSign(id, JSON.stringify(reply)) : setFailure(null)),
      postAction: (id, reply) => (view.current ? view.current.postAction(id, JSON.stringify(reply)) : setFailure(null)),
    };
  }, []);

  if (!url) return null;
  return (
    <View style={[styles.fill, style]}>
      {!error && (hasRisk || hasBlocked) && <View style={[styles.layer, { zIndex: 9 }]}>{renderRisk()}</View>}
      <CorvaneBrowser
        {...rest}
        ref={view}
        url={url}
        visit={visit}
        address={address}
        onLoadStart={(event) => {
          currentUrl.current = event.nativeEvent.url;
          desk.pageChanged();
          setFailure(null);
          if (event.nativeEvent.url !== url) setPastVisit({ url, visit });
          props.onLoadStart?.(event);
        }}
        onNavigationStateChange={(event) => {
          currentUrl.current = event.nativeEvent.url;
          props.onNavigationStateChange?.(event);
        }}
        onSign={({ nativeEvent }) => desk.sign(nativeEvent.message)}
        onRequestAction={({ nativeEvent }) => desk.call(nativeEvent.payload)}
        onError={(event) => {
          setFailure({ error: event.nativeEvent, url, visit });
          props.onError?.(event);
        }}
        onConsole={({ nativeEvent }) => {
          if (isJSON(nativeEvent)) props.onConsole?.(JSON.parse(nativeEvent));
          props.onConsole?.(nativeEvent);
        }}
      />
      {error && <View style={[styles.layer, { zIndex: 10 }]}>{renderError(error)}</View>}
    </View>
  );
}
BrowserProvider.displayName = 'BrowserProvider';

const styles = StyleSheet.create({ fill: { flex: 1 }, layer: StyleSheet.absoluteFill });
