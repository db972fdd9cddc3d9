import { SafeAreaView } from '@ui/kit';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { store } from '@/store/store';
import { StatusMessage } from './StatusMessage';

interface Props {
  ownsDisplay?: boolean;
  children: ReactNode;
}

/** What most screens stand in: the store that they read and, unless they own the display, the maker's message. */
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
