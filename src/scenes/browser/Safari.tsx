import { openSafari } from '@browser/index';
import { SafeAreaView } from '@ui/kit';
import { useEffect } from 'react';
import { logError } from '@/config/logging';

/** Opens a URL in the phone's own browser view. */
export default function Safari({ url }: { url: string }) {
  useEffect(() => {
    openSafari(url).catch((error) => logError('pe_open_safari', error));
  }, [url]);
  return <SafeAreaView />;
}
