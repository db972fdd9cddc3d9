/** Files that are loaded when they are first needed. */
import type { ComponentType } from 'react';

type File<Props> = { default: ComponentType<Props> };
export type Load<Props> = () => Promise<File<Props>>;

/** The browser could not fetch it. */
export class MissingFile extends Error {}

const loaded = new WeakMap<object, unknown>();

export const isLoaded = <Props>(load: Load<Props>) => loaded.has(load);

/**
 * What is part of the program, as everything is on a phone, or was fetched before, is there at once: no empty frame comes
 * before it. The bundler's `import()` tells so in a member beside the promise.
 */
const fileOf = <Props>({ _result: result }: Promise<File<Props>> & { _result?: unknown }) =>
  result instanceof Promise ? undefined : (result as File<Props> | undefined);

/** A promise as long as the file is on its way. */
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
