/** Loads the modules of the screens when they are first needed. */
import type { ComponentType } from 'react';

type File<Props> = { default: ComponentType<Props> };
export type Load<Props> = () => Promise<File<Props>>;

/** Thrown when a browser can't fetch a module. */
export class MissingFile extends Error {}

const loaded = new WeakMap<object, unknown>();

export const isLoaded = <Props>(load: Load<Props>) => loaded.has(load);

/**
 * Returns a module synchronously if it is already loaded, otherwise undefined. On a phone, all modules are part of the
 * app, so every screen can be drawn at once, without an empty frame first. The bundler's `import()` puts a loaded
 * module into the property `_result` of the promise.
 */
const fileOf = <Props>({ _result: result }: Promise<File<Props>> & { _result?: unknown }) =>
  result instanceof Promise ? undefined : (result as File<Props> | undefined);

/** Returns the component that a module exports, or a promise of the component if the module has to be fetched first. */
export function find<Props>(load: Load<Props>): ComponentType<Props> | Promise<ComponentType<Props>> {
  const known = loaded.get(load) as ComponentType<Props> | undefined;
  if (known) return known;
  const keep = (file: File<Props>) => {
    loaded.set(load, file.default);
    return file.default;
  };
  const loading = load();
  const file = fileOf(loading);
  if (file) return keep(file);
  return loading.then(keep, (cause) => {
    throw new MissingFile('A file could not be fetched', { cause });
  });
}
