import { StyleSheet } from 'react-native';
import { deviceOS } from '@/platform/device';
import { Text } from '../kit';

const GROUP = /.{1,4}/g;
const MOST_IN_LINE = 4;

/**
 * To the last sign, where one decides whom to pay: thieves make addresses that begin and end like a known one. The
 * groups stand below one another, wherever the address is shown.
 */
export function WholeAddress({ address }: { address: string }) {
  const groups = address.match(GROUP) ?? [];
  // Else the last line of a short address would hold two letters.
  const inLine = Math.min(MOST_IN_LINE, Math.ceil(groups.length / 3));
  const lines = groups.flatMap((_, index) =>
    index % inLine === 0 ? groups.slice(index, index + inLine).join(' ') : [],
  );
  return (
    <Text size="xsmall" lineHeight={20} color="components.itemWrapper.textColor" style={styles.signs}>
      {lines.join('\n')}
    </Text>
  );
}

const styles = StyleSheet.create({
  /** Every sign takes the same room. */
  signs: { fontFamily: deviceOS === 'ios' ? 'Menlo' : 'monospace' },
});
