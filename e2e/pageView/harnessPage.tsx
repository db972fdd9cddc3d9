/** In the place of the wallet: its browser's page view alone, steered and watched by a test through `window.view`. */

import { BrowserProvider } from '@browser/src/bridge/BrowserProvider';
import type { BrowserProviderHandle, BrowserProviderProps } from '@browser/src/types';
import { registerRootComponent } from 'expo';
import { useRef, useState } from 'react';
import { Text, TextInput, View } from 'react-native';

/**
 * The part of the page view's props that a test can change through `window.view.set`. `isAsking`
 * is the harness's own: it shows the PIN field and isn't passed to the page view.
 */
type Props = Pick<BrowserProviderProps, 'url' | 'visit' | 'address' | 'hasRisk' | 'hasBlocked'> & {
  isAsking?: boolean;
};

function Harness() {
  const [props, setProps] = useState<Props>({ url: '', address: 'TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdH' });
  const handle = useRef<BrowserProviderHandle>(null);
  // The array is created once and changed in place, so pushing causes no new render, and a test
  // can empty it with `length = 0` while the handlers go on writing to it.
  const [log] = useState<unknown[][]>([]);
  // Makes a handler that stores its name followed by its arguments. For example,
  // `note('open')(url)` adds `['open', url]`.
  const note =
    (name: string) =>
    (...values: unknown[]) =>
      void log.push([name, ...values]);
  // Runs at each render, but the log and the ref stay the same objects. `set` merges into the
  // latest props, so `set({ url })` keeps the address and `isAsking`.
  Object.assign(window, {
    view: { log, handle, set: (next: Partial<Props>) => setProps((now) => ({ ...now, ...next })) },
  });
  const { isAsking, ...own } = props;
  return (
    <View style={{ flex: 1 }}>
      <BrowserProvider
        ref={handle}
        {...own}
        renderError={({ type, message }) => <Text testID="error">{`${type ?? ''} ${message}`}</Text>}
        renderRisk={() => <Text testID="risk">Risk</Text>}
        onSign={note('sign')}
        onRequestAction={note('call')}
        onRequestGone={note('gone')}
        onRedirectToWallet={note('wallet')}
        onLoadStart={({ nativeEvent }) => note('start')(nativeEvent.url)}
        onLoadEnd={({ nativeEvent }) => note('end')(nativeEvent.url)}
        onNavigationStateChange={({ nativeEvent }) => note('place')(nativeEvent)}
        onGetMetaData={({ nativeEvent }) => note('about')(nativeEvent)}
        onOpenNewTab={({ nativeEvent }) => note('open')(nativeEvent.url)}
        onHistoryBack={note('out')}
      />
      {isAsking && (
        <View style={{ position: 'absolute', inset: 0, backgroundColor: '#0008' }}>
          <TextInput testID="pin" autoFocus style={{ backgroundColor: '#fff' }} />
        </View>
      )}
    </View>
  );
}

export const start = () => registerRootComponent(Harness);
