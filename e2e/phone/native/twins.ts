/** Stand-ins for native modules. Each plays what the app needs of one, and is held to what the real one declares. */
import type { Note } from '../device';

/** What a module does here, by the name of the member. */
export type Played = Record<string, unknown>;

/**
 * Calls of declared members that nobody plays are noted, since a phone would answer them. Others are unknown, as they
 * are on a phone.
 */
export function twin(name: string, played: Played, declared: ReadonlySet<string> | undefined, note: Note) {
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

/** Members that do nothing. */
export const idle = (...names: string[]): Played => Object.fromEntries(names.map((name) => [name, () => {}]));

/** Modules that are declared, but that this phone or a released app doesn't have. */
export const lacking = (...names: string[]) => Object.fromEntries(names.map((name) => [name, null]));

/** Of modules that send events: React Native itself hands the events on. */
export const listeners = idle('addListener', 'removeListeners');

/** What the native side was handed must be a text, or it would crash there. */
export function assertText(value: unknown, what: string): asserts value is string {
  if (typeof value !== 'string') throw new Error(`${what} wants a text, not ${value === null ? 'null' : typeof value}`);
}
