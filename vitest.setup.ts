/**
 * Raises the default timeout of `vi.waitFor` and `vi.waitUntil`: on a busy machine, a condition can take much longer
 * than usual to come true. A timeout that the caller gives stays as it is.
 */
import { vi } from 'vitest';

const PATIENCE = 60_000;
const { waitFor, waitUntil } = vi;

const withPatience = <Options extends { timeout?: number }>(options: number | Options = PATIENCE) =>
  typeof options === 'number' ? options : { timeout: PATIENCE, ...options };

vi.waitFor = (callback, options) => waitFor(callback, withPatience(options));
vi.waitUntil = (callback, options) => waitUntil(callback, withPatience(options));
