/**
 * Simulated time, in which hours pass within seconds. As soon as all work is done, the clock jumps to the next timer.
 * So everything happens in the same order each time.
 */

const START = Date.UTC(2026, 0, 1);

/** Resolves when all work is done that doesn't wait for a timer. */
const workDone = () => new Promise<void>((resolve) => setImmediate(resolve));

function createTime() {
  let now = START;
  let count = 0;
  /** The timers, sorted by the time at which they are due. */
  let timers: { at: number; id: number; run: () => void }[] = [];

  const time = {
    now: () => now,
    setTimeout(run: () => void, milliseconds = 0, id = ++count) {
      const at = now + Math.max(milliseconds, 1);
      timers.splice(timers.findLastIndex((other) => other.at <= at) + 1, 0, { at, id, run });
      return id;
    },
    clearTimeout(id?: number) {
      timers = timers.filter((timer) => timer.id !== id);
    },
    setInterval(run: () => void, milliseconds = 0) {
      const id = ++count;
      const next = () => {
        time.setTimeout(next, milliseconds, id);
        run();
      };
      time.setTimeout(next, milliseconds, id);
      return { id, unref() {} };
    },
    clearInterval: (interval?: { id: number }) => time.clearTimeout(interval?.id),
    sleep: (milliseconds: number) => new Promise<void>((resolve) => time.setTimeout(resolve, milliseconds)),
  };

  async function passUntil(work: Promise<unknown>) {
    let isDone = false;
    const end = () => {
      isDone = true;
    };
    work.then(end, end);
    for (await workDone(); !isDone; await workDone()) {
      const next = timers.shift();
      if (!next) throw new Error('No timer is left, so the simulation would wait forever');
      now = next.at;
      next.run();
    }
  }
  return { time, passUntil };
}

export type Time = ReturnType<typeof createTime>['time'];

type Timers = Record<'setTimeout' | 'clearTimeout' | 'setInterval' | 'clearInterval', unknown>;

const timersOf = ({ setTimeout, clearTimeout, setInterval, clearInterval }: Timers): Timers => ({
  setTimeout,
  clearTimeout,
  setInterval,
  clearInterval,
});

/**
 * Runs the function in simulated time. Until the function has finished, the global timers and `Date.now` use the
 * simulated time, too.
 */
export async function inTime<Result>(run: (time: Time) => Promise<Result>): Promise<Result> {
  const { time, passUntil } = createTime();
  const timers = timersOf(globalThis);
  const { now } = Date;
  Object.assign(globalThis, timersOf(time));
  Date.now = time.now;
  try {
    const work = run(time);
    await passUntil(work);
    return await work;
  } finally {
    Object.assign(globalThis, timers);
    Date.now = now;
  }
}
