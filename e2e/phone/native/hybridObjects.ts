/** Fakes for Nitro's native objects, which the app creates by their names. */
import { pbkdf2 } from 'node:crypto';
import { promisify } from 'node:util';
import { version } from 'nitro-core/package.json';
import type { WhileRunning } from '../timers';
import type { FakeModule } from './twins';

/** Throws if the value isn't an ArrayBuffer, because the native side accepts bytes in no other form. */
function assertBuffer(value: unknown): asserts value is ArrayBuffer {
  if (Object.prototype.toString.call(value) !== '[object ArrayBuffer]') throw new Error('This is no ArrayBuffer');
}

async function derive(password: unknown, salt: unknown, iterations: number, length: number, digest: string) {
  assertBuffer(password);
  assertBuffer(salt);
  const bytes = await promisify(pbkdf2)(new Uint8Array(password), new Uint8Array(salt), iterations, length, digest);
  return new Uint8Array(bytes).buffer;
}

export function hybridObjects(whileRunning: WhileRunning) {
  const objects: Record<string, FakeModule> = {
    Pbkdf2: { pbkdf2: (...given: Parameters<typeof derive>) => whileRunning(derive(...given)) },
  };
  return {
    version,
    createHybridObject(name: string) {
      if (!objects[name]) throw new Error(`No HybridObject is registered under the name ${name}`);
      return objects[name];
    },
  };
}
