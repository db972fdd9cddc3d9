/**
 * How long a result is reused, in milliseconds. Long enough for all parts of a screen to share the result while the
 * screen opens, and short enough that nothing the user does makes the result outdated.
 */
const REUSE_TIME = 2_000;

/**
 * Wraps a request so that calls with the same arguments share one result for a short time. Several parts of a screen
 * need the same data when it opens, and would otherwise send the same request several times. A failed request isn't
 * reused.
 */
export function shareRequests<Given extends unknown[], Answer>(
  ask: (...given: Given) => Promise<Answer>,
  lasts = REUSE_TIME,
) {
  const answers = new Map<string, Promise<Answer>>();
  return (...given: Given): Promise<Answer> => {
    const question = JSON.stringify(given);
    const known = answers.get(question);
    if (known) return known;
    const answer = ask(...given);
    const forget = () => answers.delete(question);
    answers.set(question, answer);
    answer.then(() => setTimeout(forget, lasts), forget);
    return answer;
  };
}
