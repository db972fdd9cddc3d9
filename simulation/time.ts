/** Time that passes as fast as the work in it is done, and always in the same order. */

const START = Date.UTC(2026, 0, 1);

/** Resolves when all has been done that doesn't wait for a time. */
const workDone = () => new Promise<void>((resolve) => setImmediate(resolve));

function createTime() {
  let now = START;
  let count = 0;
  /** In their order. */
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
      if (!next) throw new Error('Nothing will ever happen again');
      now = next.at;
      next.run();
    }
  }
  return { time, passUntil };
}

export type Time = ReturnType<typeof createTime>['time'];

type Timers = Record<'setTimeout' | 'clearTimeout' | 'setInterval' | 'clearInterval', unknown>;

const timersOf = ({ setTimeout, clearTimeout, setInterval, clearInterval }: Timers): Timers => ({
  ...{ setTimeout, clearTimeout, setInterval, clearInterval },
});

/** Runs the work in a time of its own, in which whatever it calls is, too. */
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
