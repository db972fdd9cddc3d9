/**
 * Keeps the price of a swap pair up to date. Responses may be late and in the wrong order, so two pairs are stored: the
 * `wanted` one, which the user has selected, and the `kept` one, whose price is stored.
 */
export function createPriceWatch<Pair>(isSame: (one: Pair, other: Pair) => boolean) {
  let wanted: Pair | undefined;
  let kept: Pair | undefined;
  let timer: ReturnType<typeof setInterval> | undefined;
  return {
    get wanted() {
      return wanted;
    },
    want(pair: Pair) {
      wanted = pair;
    },
    isWanted: (pair: Pair) => wanted !== undefined && isSame(pair, wanted),
    keep(pair: Pair) {
      kept = pair;
    },
    /** Whether the stored price belongs to this pair. If it doesn't, it mustn't be shown for the pair. */
    isKept: (pair: Pair) => kept !== undefined && isSame(pair, kept),
    /** Calls `ask` repeatedly, with a pause in milliseconds. Stops the earlier calls, so that only one timer runs. */
    start(ask: () => void, pause: number) {
      clearInterval(timer);
      timer = setInterval(ask, pause);
    },
    stop: () => clearInterval(timer),
  };
}
