import { SafeAreaView } from '@ui/kit';
import { useRef } from 'react';
import type { ScreenProps } from '@/navigation/open';
import { useVisibility } from '@/platform/navigation/useVisibility';
import { tronWebBrowserModal } from '@/store/openers';

/** The browser tab itself is empty. Whenever the user selects this tab, the browser opens as a new screen on top. */
export default function BrowserTabScreen({ componentId }: ScreenProps) {
  const opening = useRef<ReturnType<typeof setTimeout>>(undefined);
  useVisibility(componentId, (isVisible) => {
    clearTimeout(opening.current);
    // This tab also appears for a moment while the app closes all screens to show another tab. The timeout is cancelled
    // then, so that the browser doesn't open.
    if (isVisible) opening.current = setTimeout(tronWebBrowserModal);
  });
  return <SafeAreaView />;
}
