/** A simulated phone on which the wallet's real script runs. Fakes replace the native modules. */
import { rmSync } from 'node:fs';
import { moduleWith } from './bundle';
import { createDevice, type Device, type System } from './device';
import { createHands } from './hands';
import { type App, startApp } from './run';

interface Options {
  os: System;
  sandboxUrl: string;
  /** The new phone starts with a copy of this phone's stored data. */
  before?: Device;
}

export function createPhone({ os, sandboxUrl, before }: Options) {
  const notes: string[] = [];
  const note = (kind: string, text: string) => void notes.push(`${kind}: ${text.slice(0, 2000)}`);
  const device = createDevice(os, before);
  let app: App;
  const hands = createHands(
    device,
    note,
    () => app,
    () => notes.find((text) => /^(CRASH|STUCK)/.test(text)),
  );

  function start() {
    app = startApp({
      device,
      note,
      sandboxUrl,
      restart: () => setTimeout(restart),
      onCommand(view, name) {
        if (name === 'focus') hands.keyboard.focus(view);
        if (name === 'blur') hands.closeKeyboard();
      },
    });
  }
  function restart() {
    app.end();
    start();
  }

  start();
  return {
    ...hands,
    device,
    notes,
    restart,
    /** Simulates that the user taps a link in another app, and that the link opens the wallet. */
    openLink(url: string) {
      device.link = url;
      app.emit('url', { url });
    },
    /** Calls one of the wallet's functions by its name. Tests use this for screens that no other screen opens yet. */
    call: (name: string, ...given: unknown[]) => app.world.global.__r(moduleWith(os, name))[name](...given),
    openPush: (data: object) => app.openPush(data),
    /** Returns the document of the web page that the wallet's browser shows. */
    webPage: () => app.webPage(),
    /** Returns the texts that web pages have shown in the phone's dialogs. */
    pageDialogs: () => app.pageDialogs,
    end: () => app.end(),
    throwAway() {
      app.end();
      rmSync(device.folder, { recursive: true, force: true });
    },
  };
}

export type Phone = ReturnType<typeof createPhone>;
