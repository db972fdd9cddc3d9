/*
 * Tests the shuffling of lists, which has to move each item of a longer list, and the search with
 * a regular expression, including a missing list.
 */
import { expect, test } from 'vitest';
import { inArray, shuffleItems } from './lists';

test('a shuffled list holds the same items, and none of them at its old position', () => {
  const words = 'legal winner thank year wave sausage worth useful legal winner thank yellow'.split(' ');
  // `legal`, `winner` and `thank` occur twice. As objects, equal words can be told apart by
  // identity.
  const items = words.map((word, index) => ({ word, index }));
  // The order is random, so a single round could pass by chance.
  for (let round = 0; round < 50; round++) {
    const shuffled = shuffleItems(items);
    expect(new Set(shuffled), `round ${round}`).toEqual(new Set(items));
    const unmoved = shuffled.filter((item, index) => item === items[index]);
    expect(unmoved, `round ${round}`).toEqual([]);
  }
  expect(shuffleItems()).toEqual([]);
  expect(shuffleItems(['one'])).toEqual(['one']);
});

test('a search pattern ignores upper and lower case', () => {
  expect(inArray(['Bitcoin'], 'COIN$')).toBe(true);
  expect(inArray(['Bitcoin'], '^coin')).toBe(false);
  expect(inArray(null, '')).toBeNull();
});
