/** How many requests run at the same time. Servers reject a client that sends hundreds at once. */
const MAX_PARALLEL = 6;

/**
 * Calls `ask` for each item and resolves with all results, like `Promise.all`, but runs only a few calls at the same
 * time.
 */
export async function fewAtATime<Item, Answer>(
  items: readonly Item[],
  ask: (item: Item) => Promise<Answer>,
): Promise<Answer[]> {
  const answers: Answer[] = [];
  const rest = items.entries();
  // Each of these workers takes the next item from the shared iterator, until there are no more items or a call fails.
  async function takeTurns() {
    for (const [place, item] of rest) answers[place] = await ask(item);
  }
  await Promise.all(Array.from({ length: MAX_PARALLEL }, takeTurns));
  return answers;
}
