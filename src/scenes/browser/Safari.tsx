import { openSafari } from '@browser/index';
import { SafeAreaView } from '@ui/kit';
import { useEffect } from 'react';
import { logError } from '@/config/logging';

/** Hands its address to the system's own browser view. */
export default function Safari({ url }: { url: string }) {
  useEffect(() => {
    openSafari(url).catch((error) => logError('pe_open_safari', error));
  }, [url]);
  return <SafeAreaView />;
}
