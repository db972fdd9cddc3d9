/** Creates the global names that the phone's native side adds for the app. The native modules are among them. */
import { randomUUID } from 'node:crypto';
import type { Device, Note } from '../device';
import type { Timers, WhileRunning } from '../timers';
import { animationModules } from './animations';
import { blobModules } from './blobs';
import { databaseModule } from './database';
import { expoModules, featureFlags, reactModules } from './declared';
import { dialogModules } from './dialogs';
import { smallExpoModules } from './expo';
import { hybridObjects } from './hybridObjects';
import { keychainModules } from './keychain';
import { networkModules } from './network';
import type { Permissions } from './permissions';
import { pushModule } from './push';
import { EventEmitter, NativeModule, SharedObject, SharedRef } from './sharedObjects';
import { systemModules } from './system';
import { createTwin, type FakeModule, missing, noOps } from './twins';
import type { ViewManager } from './viewManager';
import type { Windows } from './windows';

interface Options {
  device: Device;
  note: Note;
  timers: Timers;
  /** The phone's own `setTimeout`, whose timers continue while the app is in the background. */
  setTimeout: Timers['setTimeout'];
  views: ViewManager;
  windows: Windows;
  permissions: Permissions;
  sandboxUrl: string;
  /** Returns a time in milliseconds. Only differences between two times are meaningful. */
  now: () => number;
  /** Called when the app requests its own restart. */
  restart: () => void;
  whileRunning: WhileRunning;
}

export function createNative({ device, note, timers, views, windows, sandboxUrl, now, ...options }: Options) {
  const { os } = device;
  const { permissions, whileRunning, restart } = options;
  const lacks = (name: string) => note('no module', name);
  const push = pushModule(device, options.setTimeout);
  const database = databaseModule(device);

  const react: Record<string, FakeModule | null> = {
    ...systemModules(device, note, windows, permissions),
    ...dialogModules(device),
    ...animationModules(os, options.setTimeout),
    ...blobModules(),
    NativeReactNativeFeatureFlagsCxx: featureFlags,
    NativeMicrotasksCxx: { queueMicrotask: timers.queueMicrotask },
    NativeDOMCxx: views.elements,
    OneSignal: push.module,
    RNCWebViewModule: noOps('isFileUploadSupported', 'shouldStartLoadWithLockIdentifier'),
    // Without this module, React Native measures times with `nativePerformanceNow`, which is defined below.
    ...missing('NativePerformanceCxx'),
  };
  const expo: Record<string, FakeModule> = {
    ...smallExpoModules(device, windows, permissions),
    ...keychainModules(device, permissions),
    ...networkModules(device, sandboxUrl, whileRunning),
    ExpoSQLite: database.module,
  };

  const made = new Map<string, FakeModule>();
  function reactModule(name: string) {
    const played = react[name];
    if (played === undefined && reactModules.has(name)) lacks(name);
    if (!played) return null;
    if (!made.has(name)) made.set(name, createTwin(name, played, reactModules.get(name), note));
    return made.get(name);
  }
  function expoModule(name: string) {
    const played = expo[name];
    // The values of `ExponentConstants` come from another native class than the one that declares the module. So they
    // aren't compared with the declaration.
    const declared = name === 'ExponentConstants' ? undefined : expoModules[os].get(name)?.members;
    if (!played && expoModules[os].has(name)) lacks(name);
    if (played && !made.has(name))
      made.set(name, Object.assign(new NativeModule(), createTwin(name, played, declared, note)));
    return made.get(name);
  }
  const byName = (find: (name: string) => unknown) =>
    new Proxy({}, { get: (_, name) => (typeof name === 'string' ? find(name) : undefined) });

  function getViewConfig(name: string) {
    const found = expoModules[os].get(name);
    if (!found) return null;
    const events = found.events.map((name) => [name.replace(/^on/, 'top'), { registrationName: name }]);
    return {
      validAttributes: Object.fromEntries(found.props.map((prop) => [prop, true])),
      directEventTypes: Object.fromEntries(events),
    };
  }

  const LEVELS = ['', '', 'warning', 'error'];
  return {
    push,
    /** Called when the phone ends the app. */
    close: database.close,
    globals: {
      ...timers,
      TextEncoder,
      performance: { now },
      nativePerformanceNow: now,
      __DEV__: false,
      RN$Bridgeless: true,
      HermesInternal: { hasPromise: () => true },
      nativeLoggingHook: (text: string, level: number) => LEVELS[level] && note(LEVELS[level], text),
      NitroModulesProxy: hybridObjects(whileRunning),
      nativeFabricUIManager: views.manager,
      __nativeComponentRegistry__hasComponent: () => true,
      __turboModuleProxy: reactModule,
      nativeModuleProxy: byName(reactModule),
      expo: {
        EventEmitter,
        NativeModule,
        SharedObject,
        SharedRef,
        uuidv4: randomUUID,
        modules: byName(expoModule),
        getViewConfig,
        reloadAppAsync: async () => restart(),
      },
    },
  };
}
