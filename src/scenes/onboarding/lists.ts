/** Returns a copy in random order, in which no item keeps its position. */
export function shuffleItems<Item>(list: readonly Item[] = []): Item[] {
  const items = [...list];
  for (let index = items.length - 1; index > 0; index--) {
    const other = Math.floor(Math.random() * index);
    [items[index], items[other]] = [items[other] as Item, items[index] as Item];
  }
  return items;
}

/**
 * Returns whether an entry matches the regular expression `pattern`, ignoring case. Returns null if there is no list.
 */
export const inArray = (list: readonly string[] | null | undefined, pattern: string) =>
  list?.some((entry) => new RegExp(pattern, 'i').test(entry)) ?? null;
