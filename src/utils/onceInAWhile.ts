const DOUBLE_TAP = 500;

/** Carries out a call unless another one came shortly before it; `endWait` lets the next one through at once. */
export function onceInAWhile<Arguments extends unknown[]>(call: (...given: Arguments) => void) {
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
