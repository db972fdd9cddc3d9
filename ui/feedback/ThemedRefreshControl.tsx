import type { RefreshControlProps } from 'react-native';
import { deviceOS } from '@/platform/device';
import { RefreshControl } from '@/platform/RefreshControl';
import { useTheme } from '../theme';

/** The pull-to-refresh spinner in the theme's colours. Pass it to scrolling lists as `refreshControl`. */
export function ThemedRefreshControl(props: RefreshControlProps) {
  const { arrow, background, backgroundIOS } = useTheme().common.refreshControl;
  return (
    <RefreshControl
      colors={[arrow]}
      tintColor={deviceOS === 'ios' ? backgroundIOS : background}
      progressBackgroundColor={background}
      {...props}
    />
  );
}
