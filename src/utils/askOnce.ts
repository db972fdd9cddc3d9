/** Long enough for all that a screen asks when it opens, and shorter than any operation takes to count. */
const MOMENT = 2_000;

/**
 * Several parts of a screen ask the same thing when it opens: they share one answer, and whoever asks while it lasts. A
 * failure is nobody else's.
 */
export function askOnce<Given extends unknown[], Answer>(ask: (...given: Given) => Promise<Answer>, lasts = MOMENT) {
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
