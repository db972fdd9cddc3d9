/** Resolves with the result of `answer`, or with null if that takes longer than `timeLimit` milliseconds. */
export async function inTime<Answer>(answer: Promise<Answer>, timeLimit: number): Promise<Answer | null> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeOver = new Promise<null>((resolve) => {
    timer = setTimeout(() => resolve(null), timeLimit);
  });
  try {
    return await Promise.race([answer, timeOver]);
  } finally {
    clearTimeout(timer);
  }
}
