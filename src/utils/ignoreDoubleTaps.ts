const DOUBLE_TAP = 500;

/**
 * Wraps a function so that it ignores calls shortly after another call, such as the second tap of a double tap.
 * `endWait` lets the next call through at once.
 */
export function ignoreDoubleTaps<Arguments extends unknown[]>(call: (...given: Arguments) => void) {
  let last = Number.NEGATIVE_INFINITY;
  const callOnce = (...given: Arguments) => {
    const now = performance.now();
    const isFirst = now - last >= DOUBLE_TAP;
    last = now;
    if (isFirst) call(...given);
  };
  const endWait = () => {
    last = Number.NEGATIVE_INFINITY;
  };
  return Object.assign(callOnce, { endWait });
}
