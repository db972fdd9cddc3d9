import { Gradient } from '@ui/kit';
import { Colors, Family, useTheme } from '@ui/theme';
import type { CoinId } from '@wallet-sdk/coins';
import { StyleSheet, View, type ViewProps } from 'react-native';

/** Frame of an account's card in a carousel. The strip at the top has the colours of the account's chain. */
export function CarouselCard({ family, children, ...props }: ViewProps & { family: CoinId }) {
  const { container, border } = useTheme().balance.card;
  const colors = Family[family] ?? Colors.defaultColorGradient;
  return (
    <View {...props} style={[styles.card, { backgroundColor: container, borderColor: border }]}>
      <Gradient colors={colors} end={{ x: 1, y: 0 }} style={styles.strip} />
      <View style={styles.content}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { flex: 1, marginHorizontal: 4, borderRadius: 8, borderWidth: 1, overflow: 'hidden' },
  strip: { height: 4 },
  content: { flex: 1, paddingHorizontal: 16, paddingVertical: 8, justifyContent: 'space-between' },
});
