/**
 * Helps to ignore outdated responses when a newer request has been sent in the meantime. Call `ask` before each
 * request. `ask` returns a function that says whether this request is still the latest one.
 *
 *     const ask = latest();
 *     const isLatest = ask();
 *     const answer = await fetchAnswer();
 *     if (isLatest()) show(answer);
 */
export function latest() {
  let count = 0;
  return () => {
    const number = ++count;
    return () => number === count;
  };
}
