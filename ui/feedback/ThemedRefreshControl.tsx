import type { RefreshControlProps } from 'react-native';
import { deviceOS } from '@/platform/device';
import { RefreshControl } from '@/platform/RefreshControl';
import { useTheme } from '../theme';

/** The `refreshControl` of every scrolling list. */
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
