// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { act } from 'react';
import { Text } from 'react-native';
import { expect, test, vi } from 'vitest';
import { RowsList } from './RowsList';

test('a list in a browser draws more rows when the window becomes higher', async () => {
  let height = 100;
  const measure = vi.spyOn(Element.prototype, 'getBoundingClientRect');
  // Every element gets this same rectangle, so the first row always seems to be at the upper edge
  // of the visible area.
  measure.mockImplementation(() => new DOMRect(0, 0, 360, height));
  const { page, render } = renderer();
  await render(
    <RowsList
      data={Array.from({ length: 100 }, (_, row) => `Row ${row}.`)}
      renderItem={({ item }) => <Text>{item}</Text>}
      getItemLayout={(_, index) => ({ index, offset: 50 * index, length: 50 })}
    />,
  );
  expect(page.textContent).not.toContain('Row 30.');
  // With rows of 50 pixels, 1500 pixels reach down to row 30. The resize event makes the list
  // measure again.
  height = 1500;
  await act(() => window.dispatchEvent(new Event('resize')));
  expect(page.textContent).toContain('Row 30.');
});
