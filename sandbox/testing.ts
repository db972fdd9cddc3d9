/** Starts a sandbox for unit tests of the wallet's API clients. */
import { afterAll, afterEach, vi } from 'vitest';
import settings from '../src/config/settings.json';
import { type SandboxOptions, startSandbox } from './index.ts';

/** Makes the app start anew: modules that are imported after this call have their first state and empty databases. */
export async function resetApp() {
  vi.resetModules();
  await import('../src/platform/database/testing.ts');
}

/**
 * Starts a sandbox and points the wallet's settings at it. Only modules that are imported after this call use these
 * settings. After each test, all routes that it made fail work again. After the last test, the sandbox is closed.
 */
export async function startWalletSandbox(options: SandboxOptions = {}) {
  const sandbox = await startSandbox(options);
  afterEach(() => sandbox.release());
  afterAll(() => sandbox.close());
  vi.doMock('../src/config/settings.json', () => ({ default: { ...settings, SANDBOX_URL: sandbox.url } }));
  await resetApp();
  return sandbox;
}
