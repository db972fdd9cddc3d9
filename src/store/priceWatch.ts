/**
 * Keeps track of two swap pairs, because prices may arrive late and in the wrong order: `wanted` is the pair that the
 * user has selected, and `kept` is the pair to which the stored price belongs. Also contains the timer that refreshes
 * the price.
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
    /** Returns whether the stored price belongs to this pair. The price of another pair must not be shown. */
    isKept: (pair: Pair) => kept !== undefined && isSame(pair, kept),
    /** Calls `ask` every `pause` milliseconds. Stops the previous timer, so that only one runs. */
    start(ask: () => void, pause: number) {
      clearInterval(timer);
      timer = setInterval(ask, pause);
    },
    stop: () => clearInterval(timer),
  };
}
