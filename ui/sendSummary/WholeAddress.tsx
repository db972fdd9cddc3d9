import { StyleSheet } from 'react-native';
import { deviceOS } from '@/platform/device';
import { Text } from '../kit';

const GROUP = /.{1,4}/g;
const MAX_GROUPS_PER_LINE = 4;

/**
 * Shows an address in full, for users who check whom they pay. Thieves create addresses that begin and end like a known
 * one, so a shortened address is not safe. Lines always break at the same characters, which makes two addresses easy to
 * compare.
 */
export function WholeAddress({ address }: { address: string }) {
  const groups = address.match(GROUP) ?? [];
  // Number of groups per line. A short address gets shorter lines, otherwise its last line might hold only two
  // characters.
  const groupsPerLine = Math.min(MAX_GROUPS_PER_LINE, Math.ceil(groups.length / 3));
  const lines = groups.flatMap((_, index) =>
    index % groupsPerLine === 0 ? groups.slice(index, index + groupsPerLine).join(' ') : [],
  );
  return (
    <Text size="xsmall" lineHeight={20} color="components.itemWrapper.textColor" style={styles.signs}>
      {lines.join('\n')}
    </Text>
  );
}

const styles = StyleSheet.create({
  /** A monospaced font, so that the groups of all lines are aligned. */
  signs: { fontFamily: deviceOS === 'ios' ? 'Menlo' : 'monospace' },
});
