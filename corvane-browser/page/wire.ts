/** How a page's wallet scripts reach the view that shows the page: over the phone's bridge, or to the window around a frame. */
import type { Introduction, PageMessage, ViewMessage } from '../../src/platform/pageView/protocol';

/** Phones write it before the scripts, so that pages find their account at once. */
declare const INTRODUCTION: Introduction | undefined;

interface PhoneBridge {
  postMessage(text: string): void;
}

const phone = (window as { ReactNativeWebView?: PhoneBridge }).ReactNativeWebView;
/** Nothing in a window of its own, and in a frame of a frame. */
const outer = window !== window.top && window.parent === window.top ? window.parent : null;

/** Names this load: answers come to it alone. */
const load = crypto.getRandomValues(new Uint32Array(4)).join('');

const listeners = new Set<(message: ViewMessage) => void>();
export const listen = (listener: (message: ViewMessage) => void) => void listeners.add(listener);

const notifyListeners = (message: ViewMessage) => {
  for (const listener of [...listeners]) listener(message);
};

/** Frames within the page can call the bridge too. Only the page itself is told the key that the view listens to. */
function openPhoneWire(bridge: PhoneBridge) {
  let key: string | undefined;
  const waiting: string[] = [];
  Object.defineProperty(window, `pelora${load}`, {
    value(text: string) {
      const message = JSON.parse(text);
      if (message.type !== 'key') return notifyListeners(message);
      key = message.key;
      for (const held of waiting.splice(0)) bridge.postMessage(key + held);
    },
  });
  bridge.postMessage(load);
  return (text: string) => (key ? bridge.postMessage(key + text) : waiting.push(text));
}

function openFrameWire(wallet: Window) {
  window.addEventListener('message', ({ source, data }) => {
    if (source !== wallet || typeof data !== 'string') return;
    try {
      const message = JSON.parse(data);
      if (typeof message?.type === 'string') notifyListeners(message);
    } catch {
      // Somebody else's.
    }
  });
  return (text: string) => wallet.postMessage(text, '*');
}

/** Outside the wallet's browser nobody listens. */
export const isShownByWallet = Boolean(phone ?? outer);
export const isFramed = !phone;

const post = phone ? openPhoneWire(phone) : outer ? openFrameWire(outer) : () => {};
export const say = (message: PageMessage) => void post(JSON.stringify({ load, ...message }));

export const given = typeof INTRODUCTION === 'undefined' ? undefined : INTRODUCTION;

const asked = new Map<number, (reply: unknown) => void>();
let last = 0;
/** Of those, how many wait for the user, and whether the wallet says so of any. */
let waitingForUser = 0;
let isWalletAsking = false;
export const isAsking = () => waitingForUser > 0 || isWalletAsking;

type Question = { type: 'sign'; data: unknown; version?: 2 } | { type: 'call'; method: string; params: unknown };

const send = (question: Question) =>
  new Promise<unknown>((resolve) => {
    last += 1;
    asked.set(last, resolve);
    say({ ...question, id: last } as PageMessage);
  });

/** Answers whatever the wallet replies, once the user has decided. */
export async function askUser(question: Question): Promise<unknown> {
  waitingForUser += 1;
  try {
    return await send(question);
  } finally {
    waitingForUser -= 1;
  }
}

/** Some pages have a thousand questions at once. The wallet takes so many at a time, each for so many milliseconds. */
const MOST_AT_ONCE = 16;
const MIN_CALL_TIME = 50;
let freeSlots = MOST_AT_ONCE;
const queue: (() => void)[] = [];

/** Answers whatever the wallet replies by itself. */
export async function askWallet(question: Question): Promise<unknown> {
  if (freeSlots > 0) freeSlots -= 1;
  else await new Promise<void>((resolve) => queue.push(resolve));
  const rest = new Promise((resolve) => setTimeout(resolve, MIN_CALL_TIME));
  try {
    return await send(question);
  } finally {
    rest.then(() => {
      const next = queue.shift();
      if (next) next();
      else freeSlots += 1;
    });
  }
}

listen((message) => {
  if (message.type === 'asking') isWalletAsking = message.isAsking;
  if (message.type !== 'answer') return;
  asked.get(message.id)?.(message.reply);
  asked.delete(message.id);
});
