/** Whose prices are wanted, and whose are kept: answers come late, and in another order than they were asked for. */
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
    /** What is kept would otherwise be the price of something else. */
    isKept: (pair: Pair) => kept !== undefined && isSame(pair, kept),
    /** There is one at a time. */
    start(ask: () => void, pause: number) {
      clearInterval(timer);
      timer = setInterval(ask, pause);
    },
    stop: () => clearInterval(timer),
  };
}
