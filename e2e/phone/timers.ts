/** After so many milliseconds an app gives up on whoever doesn't answer. */
const LONG = 5_000;
/** Here the back ends share the machine with the phone, and with whatever else it is busy with. */
const PATIENCE = 10;

/** Timers that end with the app's run. What they throw is `onError`'s. */
export function createTimers(onError: (error: unknown) => void) {
  type Task = (...given: unknown[]) => void;
  const running = new Map<number, () => void>();
  let last = 0;

  const guarded =
    (task: Task) =>
    (...given: unknown[]) => {
      try {
        task(...given);
      } catch (error) {
        onError(error);
      }
    };
  function clear(id: number) {
    running.get(id)?.();
    running.delete(id);
  }
  function setOnce(task: Task, delay = 0, ...given: unknown[]) {
    const id = ++last;
    const timer = setTimeout(
      () => {
        running.delete(id);
        guarded(task)(...given);
      },
      delay < LONG ? delay : delay * PATIENCE,
    );
    running.set(id, () => clearTimeout(timer));
    return id;
  }
  function setAgain(task: Task, delay?: number, ...given: unknown[]) {
    const id = ++last;
    const timer = setInterval(guarded(task), delay, ...given);
    running.set(id, () => clearInterval(timer));
    return id;
  }

  return {
    /** What an app finds in its world. */
    functions: {
      setTimeout: setOnce,
      setInterval: setAgain,
      setImmediate: (task: Task, ...given: unknown[]) => setOnce(task, 0, ...given),
      requestAnimationFrame: (task: Task) => setOnce(() => task(performance.now()), 16),
      queueMicrotask: (task: Task) => queueMicrotask(guarded(task)),
      clearTimeout: clear,
      clearInterval: clear,
      clearImmediate: clear,
      cancelAnimationFrame: clear,
    },
    endAll: () => [...running.keys()].forEach(clear),
  };
}

export type Timers = ReturnType<typeof createTimers>['functions'];
