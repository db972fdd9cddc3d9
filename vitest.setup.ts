/**
 * Raises the timeout of `vi.waitFor` and `vi.waitUntil`: on a busy machine, a condition can take much longer than the
 * default to come true.
 */
import { vi } from 'vitest';

const PATIENCE = 60_000;
const { waitFor, waitUntil } = vi;

vi.waitFor = (callback) => waitFor(callback, PATIENCE);
vi.waitUntil = (callback) => waitUntil(callback, PATIENCE);
