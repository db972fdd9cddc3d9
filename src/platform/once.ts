/**
 * Returns a function that runs `start` at its first call and returns the same promise to all callers. If `start` fails,
 * the next call tries again.
 */
export function once<Value>(start: () => Promise<Value>): () => Promise<Value> {
  let started: Promise<Value> | undefined;
  return () => {
    started ??= start().catch((error) => {
      started = undefined;
      throw error;
    });
    return started;
  };
}
