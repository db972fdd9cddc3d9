import { SafeAreaView } from '@ui/kit';
import { useRef } from 'react';
import type { ScreenProps } from '@/navigation/open';
import { useVisibility } from '@/platform/navigation/useVisibility';
import { tronWebBrowserModal } from '@/store/openers';

/** The browser covers the whole screen: each time its tab is chosen, a new one opens over it. */
export default function BrowserTabScreen({ componentId }: ScreenProps) {
  const opening = useRef<ReturnType<typeof setTimeout>>(undefined);
  useVisibility(componentId, (isVisible) => {
    clearTimeout(opening.current);
    // Whoever closes everything to lead elsewhere passes by here.
    if (isVisible) opening.current = setTimeout(tronWebBrowserModal);
  });
  return <SafeAreaView />;
}
