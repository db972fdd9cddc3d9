/** The files of the screens, each loaded when it is first needed. */
import type { ComponentType } from 'react';
import type { ScreenProps } from '@/navigation/open';
import { screens } from './screens';

export type ScreenComponent = ComponentType<ScreenProps>;
type ScreenFile = { default: ScreenComponent };

/** The browser could not fetch it. */
export class MissingFile extends Error {}

const loaded = new Map<string, ScreenComponent>();

/**
 * What is part of the program, or has been fetched, is there at once: the screen shows without an empty frame before it.
 * The bundler's `import()` tells so in a member beside the promise.
 */
const moduleOf = (loading: Promise<unknown> & { _result?: unknown }) =>
  loading._result instanceof Promise ? undefined : (loading._result as ScreenFile | undefined);

/** A promise as long as the file is on its way. */
export function findScreen(name: string): ScreenComponent | Promise<ScreenComponent> {
  const known = loaded.get(name);
  if (known) return known;
  const keep = (file: ScreenFile) => {
    loaded.set(name, file.default);
    return file.default;
  };
  const loading = screens[name as keyof typeof screens].load() as Promise<unknown> as Promise<ScreenFile>;
  const file = moduleOf(loading);
  if (file) return keep(file);
  return loading.then(keep, (cause) => {
    throw new MissingFile(name, { cause });
  });
}
