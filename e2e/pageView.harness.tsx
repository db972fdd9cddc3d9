/**
 * Runs in place of the wallet: shows nothing but the page view of the wallet's browser. A test controls and observes
 * the view through `window.view`.
 */
import { BrowserProvider } from '@browser/src/bridge/BrowserProvider';
import type { BrowserProviderHandle, BrowserProviderProps } from '@browser/src/types';
import { registerRootComponent } from 'expo';
import { useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';

type Props = Pick<BrowserProviderProps, 'url' | 'visit' | 'address'> & {
  /** Covers the page with a PIN field, as the wallet does when it asks for confirmation. */
  isAsking?: boolean;
};

export interface Harness {
  set(changes: Partial<Props>): void;
  handle(): BrowserProviderHandle | null;
  /** The events that the page view has reported, each with its URL or request. */
  log: [event: string, payload?: unknown][];
}

function HarnessPage() {
  const [{ isAsking, ...props }, setProps] = useState<Props>({ url: '', visit: 0, address: '' });
  const handle = useRef<BrowserProviderHandle>(null);
  const [log] = useState<Harness['log']>([]);
  useLayoutEffect(() => {
    const harness: Harness = {
      log,
      set: (changes) => setProps((now) => ({ ...now, ...changes, visit: (now.visit ?? 0) + (changes.url ? 1 : 0) })),
      handle: () => handle.current,
    };
    Object.assign(window, { view: harness });
  }, [log]);
  return (
    <View style={styles.fill}>
      <BrowserProvider
        ref={handle}
        {...props}
        renderError={({ message }) => <Text testID="error">{message}</Text>}
        onSign={(request) => log.push(['sign', request])}
        onRequestAction={(call) => log.push(['call', call])}
        onChooseAccount={async () => {}}
        onRequestGone={() => log.push(['gone'])}
        onRedirectToWallet={() => log.push(['wallet'])}
        onLoadStart={({ nativeEvent }) => log.push(['start', nativeEvent.url])}
        onLoadEnd={({ nativeEvent }) => log.push(['end', nativeEvent.url])}
        onNavigationStateChange={({ nativeEvent }) => log.push(['place', nativeEvent])}
        onOpenNewTab={({ nativeEvent }) => log.push(['open', nativeEvent.url])}
      />
      {isAsking && (
        <View style={[StyleSheet.absoluteFill, styles.card]}>
          <TextInput testID="pin" autoFocus />
        </View>
      )}
    </View>
  );
}

export const start = () => registerRootComponent(HarnessPage);

const styles = StyleSheet.create({ fill: { flex: 1 }, card: { backgroundColor: '#fff' } });
