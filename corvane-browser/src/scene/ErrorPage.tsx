import { IconButton } from '@ui/header';
import { CVIcon, Text, Touchable } from '@ui/kit';
import { ScrollView, StyleSheet } from 'react-native';
import { useTerms, useTheme } from '../base/contexts';
import { isHTTPS } from '../base/urls';
import type { PageError } from '../types';

interface Props {
  error: PageError;
  /** URL of the page that failed. Empty if it is unknown. */
  url: string;
  onReload: () => void;
  onSubmit: (url: string) => void;
}

/**
 * The error type of a certificate that can't be trusted. After this error, the user gets no link to the HTTP version of
 * the page, because that connection would have no protection at all.
 */
const CERTIFICATE_ERROR = 'ssh';

export function ErrorPage({ error: { type, message }, url, onReload, onSubmit }: Props) {
  const { get } = useTerms();
  const { body } = useTheme().theme.browser.container;
  return (
    <ScrollView style={{ backgroundColor: body }} contentContainerStyle={styles.page}>
      <Text role="heading" size="small" align="center">
        {get('browser.requestError')}
      </Text>
      <CVIcon name="sad" size={80} color="browser.secondaryText" />
      <Text size="smaller" align="center" numberOfLines={4} color="browser.secondaryText">
        {`${url} ${type || get('browser.connectionError')}`.trim()}
      </Text>
      {isHTTPS(url) && type !== CERTIFICATE_ERROR && (
        <Touchable onPress={() => onSubmit(url.replace(/^https/i, 'http'))} style={styles.link}>
          <Text size="smaller" align="center" style={styles.underlined}>
            {get('browser.httpTry')}
          </Text>
        </Touchable>
      )}
      {message ? (
        <Text size="mediumTiny" align="center" numberOfLines={6} color="browser.secondaryText" style={styles.slanted}>
          {message}
        </Text>
      ) : null}
      <IconButton
        name="refresh"
        size={28}
        padding={12}
        color="browser.icon"
        aria-label={get('buttons.reload')}
        onPress={onReload}
        testID="browser-error-reload-btn"
      />
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 16, padding: 32 },
  link: { paddingVertical: 8 },
  underlined: { textDecorationLine: 'underline' },
  slanted: { fontStyle: 'italic' },
});
