/**
 * Wraps a request so that calls with the same argument share one request while it is running. The fees for all speeds
 * of a transfer are estimated at the same time, and each estimate needs the same data. With one request instead of
 * three, fewer estimates fail on a bad connection. Browsers also run equal requests one after the other.
 */
export function shareRunning<Answer>(ask: (subject: string) => Promise<Answer>) {
  const running = new Map<string, Promise<Answer>>();
  return (subject: string): Promise<Answer> => {
    const known = running.get(subject);
    if (known) return known;
    const answer = ask(subject).finally(() => running.delete(subject));
    running.set(subject, answer);
    return answer;
  };
}
