import { IconButton } from '@ui/header';
import { CVIcon, Text, Touchable } from '@ui/kit';
import { StyleSheet, View } from 'react-native';
import { useTerms, useTheme } from '../base/contexts';
import { isUrl, toURL } from '../base/urls';
import { CVIcon as SecurityMark } from '../icons';

interface Props {
  url: string;
  bgColor?: string;
  onPress: () => void;
  onReload: () => void;
}

function partsOf(url: string) {
  const page = isUrl(url) ? toURL(url) : null;
  if (!page) return { host: url, rest: '', isSecure: false };
  const { protocol, host, pathname, hash } = page;
  return { host, rest: (pathname === '/' ? '' : pathname) + hash, isSecure: protocol.includes('https') };
}

const LONGEST_HOST = 32;
/**
 * Cuts off the beginning of a long host name. The end has to stay visible, because it shows whose site it is. A fake
 * site can put any name at the beginning.
 */
const shortHost = (host: string) => (host.length > LONGEST_HOST ? `…${host.slice(1 - LONGEST_HOST)}` : host);

/** Shows the URL of the page in the header. Pressing it starts editing. */
export function URLView({ url, bgColor, onPress, onReload }: Props) {
  const { get } = useTerms();
  const { input } = useTheme().theme.browser;
  const { host, rest, isSecure } = partsOf(url);
  const colors = { backgroundColor: bgColor ?? input.background, borderColor: input.borderColor };
  return (
    <View style={[styles.box, colors, { height: host ? 40 : 48 }]}>
      <Touchable
        onPress={onPress}
        testID="browser-header-url-input"
        aria-label={host ? shortHost(host) + rest : get('header.input.placeholder')}
        style={styles.url}
      >
        {host ? (
          <>
            <SecurityMark name={isSecure ? 'lock' : 'unlock'} size={15} color="#3fe77b" style={styles.mark} />
            <Text size="smaller" numberOfLines={1} adjustsFontSizeToFit color="browser.text" style={styles.host}>
              {shortHost(host)}
            </Text>
            <Text size="smaller" numberOfLines={1} color="browser.text" style={styles.rest}>
              {rest}
            </Text>
          </>
        ) : (
          <>
            <Text size="smaller" numberOfLines={1} color="browser.input.placeholderTextColor" style={styles.hint}>
              {get('header.input.placeholder')}
            </Text>
            <CVIcon name="search" size={18} color="browser.input.iconColor" />
          </>
        )}
      </Touchable>
      {host ? (
        <IconButton
          name="refresh"
          size={18}
          padding={10}
          color="browser.input.iconColor"
          aria-label={get('buttons.reload')}
          onPress={onReload}
          testID="browser-header-reload-btn"
        />
      ) : null}
    </View>
  );
}
URLView.displayName = 'Header-URLView';

const styles = StyleSheet.create({
  box: { flex: 1, flexDirection: 'row', alignItems: 'center', borderWidth: 1, borderRadius: 12, overflow: 'hidden' },
  url: { flex: 1, height: '100%', flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
  mark: { left: -8, top: 1 },
  hint: { flex: 1 },
  /** The host gets as much width as it needs, and the path gets the remaining width. */
  host: { flexShrink: 1 },
  rest: { flex: 1, opacity: 0.5 },
});
