/** After so many milliseconds an app gives up on whoever doesn't answer. */
const LONG = 5_000;
/** Here the back ends share the machine with the phone, and with whatever else it is busy with. */
const PATIENCE = 10;

type Task = (...given: unknown[]) => void;

interface Timer {
  task: () => void;
  /** Milliseconds that are left, as of `since`. */
  left: number;
  since: number;
  /** So many of them are one of the app's. */
  pace: number;
  /** Of one that comes again and again. */
  every?: number;
  running?: NodeJS.Timeout;
}

/** Timers that end with the app's run, and that stand still while it is away. What they throw is `onError`'s. */
export function createTimers(onError: (error: unknown) => void) {
  const timers = new Map<number, Timer>();
  let last = 0;
  let isAway = false;

  const guarded =
    (task: Task) =>
    (...given: unknown[]) => {
      try {
        task(...given);
      } catch (error) {
        onError(error);
      }
    };
  function start(id: number, timer: Timer) {
    timer.since = performance.now();
    timer.running = setTimeout(() => {
      if (timer.every === undefined) timers.delete(id);
      else start(id, Object.assign(timer, { left: timer.every }));
      timer.task();
    }, timer.left);
  }
  function add(task: Task, delay: number, repeats = false) {
    const id = ++last;
    const pace = delay < LONG || repeats ? 1 : PATIENCE;
    const left = delay * pace;
    const every = repeats ? Math.max(1, delay) : undefined;
    const timer: Timer = { task: guarded(task), left, pace, since: performance.now(), every };
    timers.set(id, timer);
    // What is due at once waits for nobody.
    if (!isAway || left === 0) start(id, timer);
    return id;
  }
  function clear(id: number) {
    clearTimeout(timers.get(id)?.running);
    timers.delete(id);
  }
  const setOnce = (task: Task, delay = 0, ...given: unknown[]) => add(() => task(...given), delay);

  return {
    /** What an app finds in its world. */
    functions: {
      setTimeout: setOnce,
      setInterval: (task: Task, delay = 0, ...given: unknown[]) => add(() => task(...given), delay, true),
      setImmediate: (task: Task, ...given: unknown[]) => setOnce(task, 0, ...given),
      requestAnimationFrame: (task: Task) => setOnce(() => task(performance.now()), 16),
      queueMicrotask: (task: Task) => queueMicrotask(guarded(task)),
      clearTimeout: clear,
      clearInterval: clear,
      clearImmediate: clear,
      cancelAnimationFrame: clear,
    },
    leave() {
      isAway = true;
      for (const timer of timers.values()) {
        if (timer.left === 0) continue;
        clearTimeout(timer.running);
        timer.left = Math.max(1, timer.left - (performance.now() - timer.since));
      }
    },
    /** Those whose time came meanwhile are late. */
    comeBack(milliseconds: number) {
      isAway = false;
      for (const [id, timer] of timers) {
        if (timer.left === 0) continue;
        timer.left = Math.max(1, timer.left - milliseconds * timer.pace);
        start(id, timer);
      }
    },
    endAll: () => [...timers.keys()].forEach(clear),
  };
}

export type Timers = ReturnType<typeof createTimers>['functions'];

/** Passes an answer on to an app that still runs. */
export type WhileRunning = <Value>(answer: Promise<Value>) => Promise<Value>;
