/** Loads the files of screens when they are first needed. */
import type { ComponentType } from 'react';

type File<Props> = { default: ComponentType<Props> };
export type Load<Props> = () => Promise<File<Props>>;

/** Thrown when the browser can't fetch a file. */
export class MissingFile extends Error {}

const loaded = new WeakMap<object, unknown>();

export const isLoaded = <Props>(load: Load<Props>) => loaded.has(load);

/**
 * Returns a loaded file without waiting for its promise, or undefined if the file is still being fetched. On a phone,
 * all files are part of the app. Without waiting, a screen can be drawn at once, and no empty frame is shown before it.
 * The bundler's `import()` offers the file in the property `_result` of the promise.
 */
const fileOf = <Props>({ _result: result }: Promise<File<Props>> & { _result?: unknown }) =>
  result instanceof Promise ? undefined : (result as File<Props> | undefined);

/** Returns the component of a file, or a promise if the file has to be fetched first. */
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
