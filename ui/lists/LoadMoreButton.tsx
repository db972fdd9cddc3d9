import { StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';
import { ActivityIndicatorStyled, Text, Touchable } from '../kit';
import { useTheme } from '../theme';

interface Props {
  onPress?: () => void;
  isLoading?: boolean;
}

/** The button below a list that is fetched page by page. Shows a spinner while the next page is loading. */
export function LoadMoreButton({ onPress, isLoading = false }: Props) {
  const backgroundColor = useTheme().components.loadMore.background;
  if (isLoading) return <ActivityIndicatorStyled />;
  return (
    <Touchable hitSlop={10} onPress={onPress} style={[styles.pill, { backgroundColor }]}>
      <Text size="xsmall">{t('transactions.loadMore')}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  pill: { alignSelf: 'center', paddingVertical: 4, paddingHorizontal: 18, marginTop: 5, borderRadius: 15 },
});
