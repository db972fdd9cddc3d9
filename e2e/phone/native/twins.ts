/**
 * Helpers for the fakes of native modules, called twins. A twin does what the app needs of a module, and may only have
 * members that the real module declares.
 */
import type { Note } from '../device';

/** The members of a fake module, by their names. */
export type FakeModule = Record<string, unknown>;

/**
 * Creates the fake of a native module. If the app calls a member that the real module declares but the fake doesn't
 * have, a problem is recorded, because the call would work on a phone. Members that aren't declared are undefined, as
 * on a phone.
 */
export function createTwin(name: string, played: FakeModule, declared: ReadonlySet<string> | undefined, note: Note) {
  for (const member of Object.keys(played)) {
    if (declared && !declared.has(member)) note('harness', `${name} declares no ${member}`);
  }
  return new Proxy(played, {
    get(_, member) {
      if (typeof member === 'symbol' || member in played) return Reflect.get(played, member);
      if (!declared?.has(member)) return undefined;
      return (...given: unknown[]) => note('not played', `${name}.${member}(${given.map((one) => typeof one)})`);
    },
  });
}

/** Returns members that do nothing. */
export const noOps = (...names: string[]): FakeModule => Object.fromEntries(names.map((name) => [name, () => {}]));

/**
 * Marks modules as missing. The libraries declare them, but this phone's system or a released app doesn't have them.
 */
export const missing = (...names: string[]) => Object.fromEntries(names.map((name) => [name, null]));

/**
 * Members of each module that sends events. They do nothing, because React Native itself passes the events on to the
 * listeners.
 */
export const listeners = noOps('addListener', 'removeListeners');

/** Throws if a value that the app passes to the native side isn't a string. On a phone, the app would crash. */
export function assertText(value: unknown, what: string): asserts value is string {
  if (typeof value !== 'string') throw new Error(`${what} wants a text, not ${value === null ? 'null' : typeof value}`);
}
