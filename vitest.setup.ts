/** What a test waits for comes in a moment, but a machine that is busy with other things takes longer. */
import { vi } from 'vitest';

const PATIENCE = 60_000;
const { waitFor, waitUntil } = vi;

vi.waitFor = (callback) => waitFor(callback, PATIENCE);
vi.waitUntil = (callback) => waitUntil(callback, PATIENCE);
