/** Base classes of the objects in Expo's native modules. */
type Listener = (...given: unknown[]) => void;

export class EventEmitter {
  readonly #listeners = new Map<string, Set<Listener>>();

  addListener(name: string, listener: Listener) {
    const all = this.#listeners.get(name) ?? new Set();
    // A set holds a listener once per event, however often it is added, so removing any of its
    // subscriptions removes it.
    this.#listeners.set(name, all.add(listener));
    return { remove: () => all.delete(listener) };
  }
  removeListener(name: string, listener: Listener) {
    this.#listeners.get(name)?.delete(listener);
  }
  removeAllListeners(name: string) {
    this.#listeners.delete(name);
  }
  listenerCount(name: string) {
    return this.#listeners.get(name)?.size ?? 0;
  }
  emit(name: string, ...given: unknown[]) {
    // Runs the listeners synchronously in the order they were added. An event without listeners
    // does nothing, and a listener that throws keeps the later ones from running.
    for (const listener of this.#listeners.get(name) ?? []) listener(...given);
  }
}

export class NativeModule extends EventEmitter {}
export class SharedObject extends EventEmitter {
  release() {}
}
export class SharedRef extends SharedObject {}
