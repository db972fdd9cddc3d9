/**
 * Only the answer to the latest question counts: what is about an older one comes too late. A question begins with a call,
 * which answers whether it is still the latest.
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
