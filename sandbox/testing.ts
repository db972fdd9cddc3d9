/** For unit tests of the wallet's own clients. */
import { vi } from 'vitest';
import settings from '../src/config/settings.json';
import { type SandboxOptions, startSandbox } from './index.ts';

/** Starts a sandbox and points the wallet's settings at it, for all that is imported after this. */
export async function startWalletSandbox(options: SandboxOptions = {}) {
  const sandbox = await startSandbox(options);
  vi.resetModules();
  vi.doMock('../src/config/settings.json', () => ({ default: { ...settings, SANDBOX_URL: sandbox.url } }));
  // The fresh modules know no files yet.
  await import('../src/platform/database/testing.ts');
  return sandbox;
}
