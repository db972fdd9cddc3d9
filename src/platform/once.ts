/**
 * Returns a function that runs `start` when it is first called, and returns the same promise to all callers. If `start`
 * fails, the next call runs it again.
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
