/**
 * Timers with at least this delay, in milliseconds, are treated as timeouts, with which the app limits how long it
 * waits for a reply.
 */
const MIN_TIMEOUT = 5_000;
/**
 * Factor by which timeouts take longer in the tests, because the back ends run on the same, busy machine as the
 * simulated phone.
 */
const SLOWDOWN = 10;

type Task = (...given: unknown[]) => void;

interface Timer {
  task: () => void;
  /** Milliseconds until the timer runs, counted from the time `since`. */
  left: number;
  since: number;
  /**
   * How many milliseconds the timer really waits for each millisecond of the delay that the app has set. More than 1
   * for timeouts.
   */
  factor: number;
  /** Milliseconds between two calls. Only set for intervals. */
  every?: number;
  running?: NodeJS.Timeout;
}

/**
 * Creates timer functions such as `setTimeout` for the app. Timers are paused while the app is in the background, and
 * stop when the app ends. Errors in their callbacks go to `onError`.
 */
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
    const factor = delay < MIN_TIMEOUT || repeats ? 1 : SLOWDOWN;
    const left = delay * factor;
    const every = repeats ? Math.max(1, delay) : undefined;
    const timer: Timer = { task: guarded(task), left, factor: factor, since: performance.now(), every };
    timers.set(id, timer);
    // A timer without a delay runs even while the app is in the background.
    if (!isAway || left === 0) start(id, timer);
    return id;
  }
  function clear(id: number) {
    clearTimeout(timers.get(id)?.running);
    timers.delete(id);
  }
  const setOnce = (task: Task, delay = 0, ...given: unknown[]) => add(() => task(...given), delay);

  return {
    /** The timer functions that the app finds as global names. */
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
    /**
     * Resumes the timers when the app returns after `milliseconds` in the background. Timers that are overdue run at
     * once.
     */
    comeBack(milliseconds: number) {
      isAway = false;
      for (const [id, timer] of timers) {
        if (timer.left === 0) continue;
        timer.left = Math.max(1, timer.left - milliseconds * timer.factor);
        start(id, timer);
      }
    },
    endAll: () => [...timers.keys()].forEach(clear),
  };
}

export type Timers = ReturnType<typeof createTimers>['functions'];

/** Returns a promise with the same result, which stays pending forever if the app has ended meanwhile. */
export type WhileRunning = <Value>(answer: Promise<Value>) => Promise<Value>;
