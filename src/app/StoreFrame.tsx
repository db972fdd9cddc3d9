import { SafeAreaView } from '@ui/kit';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { store } from '@/store/store';
import { StatusMessage } from './StatusMessage';

interface Props {
  ownsDisplay?: boolean;
  children: ReactNode;
}

/**
 * Gives a screen access to the Redux store. Also shows the `StatusMessage` above the screen, unless the screen uses the
 * whole display (`ownsDisplay`).
 */
export default function StoreFrame({ ownsDisplay, children }: Props) {
  return (
    <Provider store={store}>
      {ownsDisplay ? (
        children
      ) : (
        <SafeAreaView>
          <StatusMessage />
          {children}
        </SafeAreaView>
      )}
    </Provider>
  );
}
