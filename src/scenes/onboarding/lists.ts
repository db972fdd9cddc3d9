/** A copy in random order, in which nothing stays at its place. */
export function shuffleItems<Item>(list: readonly Item[] = []): Item[] {
  const items = [...list];
  for (let index = items.length - 1; index > 0; index--) {
    const other = Math.floor(Math.random() * index);
    [items[index], items[other]] = [items[other] as Item, items[index] as Item];
  }
  return items;
}

/** Whether an entry matches the pattern, in any letter case; null without a list. */
export const inArray = (list: readonly string[] | null | undefined, pattern: string) =>
  list?.some((entry) => new RegExp(pattern, 'i').test(entry)) ?? null;
