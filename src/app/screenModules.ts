/** Loads the modules of the screens when they are first needed. */
import type { ComponentType } from 'react';

type ScreenModule<Props> = { default: ComponentType<Props> };
export type Load<Props> = () => Promise<ScreenModule<Props>>;

/** Thrown when a browser can't fetch a module. */
export class ModuleNotLoaded extends Error {}

const loaded = new WeakMap<object, unknown>();

export const isLoaded = <Props>(load: Load<Props>) => loaded.has(load);

/**
 * Returns a module synchronously if it is already loaded, otherwise undefined. On a phone, all modules are part of the
 * app, so every screen can be drawn at once, without an empty frame first. The bundler's `import()` puts a loaded
 * module into the property `_result` of the promise.
 */
const loadedModule = <Props>({ _result: result }: Promise<ScreenModule<Props>> & { _result?: unknown }) =>
  result instanceof Promise ? undefined : (result as ScreenModule<Props> | undefined);

/** Returns the component that a module exports, or a promise of the component if the module has to be fetched first. */
export function loadComponent<Props>(load: Load<Props>): ComponentType<Props> | Promise<ComponentType<Props>> {
  const known = loaded.get(load) as ComponentType<Props> | undefined;
  if (known) return known;
  const keep = (file: ScreenModule<Props>) => {
    loaded.set(load, file.default);
    return file.default;
  };
  const loading = load();
  const file = loadedModule(loading);
  if (file) return keep(file);
  return loading.then(keep, (cause) => {
    throw new ModuleNotLoaded('A file could not be fetched', { cause });
  });
}
