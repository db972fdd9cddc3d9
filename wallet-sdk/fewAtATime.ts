/** Servers turn away who asks them hundreds of questions at once. */
const MAX_PARALLEL = 6;

/** `Promise.all` over what `ask` answers for each item, a few at a time. */
export async function fewAtATime<Item, Answer>(
  items: readonly Item[],
  ask: (item: Item) => Promise<Answer>,
): Promise<Answer[]> {
  const answers: Answer[] = [];
  const rest = items.entries();
  // Each takes the next item from the same row. One that fails asks no more.
  async function takeTurns() {
    for (const [place, item] of rest) answers[place] = await ask(item);
  }
  await Promise.all(Array.from({ length: MAX_PARALLEL }, takeTurns));
  return answers;
}
