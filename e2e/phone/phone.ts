/** A phone with the wallet on it: its JavaScript is the real one, the native side is played. */
import { rmSync } from 'node:fs';
import { moduleWith } from './bundle';
import { createDevice, type Device, type System } from './device';
import { createHands } from './hands';
import { type App, startApp } from './run';

interface Options {
  os: System;
  sandboxUrl: string;
  /** Another phone's, whose storage this one begins with. */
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
      ...{ device, note, sandboxUrl, restart: () => setTimeout(restart) },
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
    ...{ device, notes, restart },
    /** A link on the wallet's own domain is tapped elsewhere. */
    openLink(url: string) {
      device.link = url;
      app.emit('url', { url });
    },
    /** Calls a function of the wallet that no screen calls. */
    call: (name: string, ...given: unknown[]) => app.world.global.__r(moduleWith(os, name))[name](...given),
    openPush: (data: object) => app.openPush(data),
    /** The document that the wallet's browser shows. */
    webPage: () => app.webPage(),
    /** What web pages have shown in windows of the phone. */
    pageDialogs: () => app.pageDialogs,
    end: () => app.end(),
    throwAway() {
      app.end();
      rmSync(device.folder, { recursive: true, force: true });
    },
  };
}

export type Phone = ReturnType<typeof createPhone>;
