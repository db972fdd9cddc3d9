import { expect, test } from 'vitest';
import { withChecksum, withoutChecksum } from './checksum';

test('a long text has the same checksum as in stored wallets, even if an emoji lies where the text is split for encoding', () => {
  // Characters of one to four bytes in UTF-8. An emoji consists of two UTF-16 code units, which must not be encoded
  // separately.
  const text = `${'x'.repeat(16_383)}😀${'aé€😀'.repeat(20_000)}y`;
  const stored = withChecksum(text);
  expect(stored.slice(0, stored.indexOf('\n'))).toBe('#xipxpf.1f7pj77');
  expect(withoutChecksum(stored)).toBe(text);
});
