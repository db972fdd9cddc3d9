/**
 * Sends messages between a page's wallet scripts and the web view that shows the page. On phones, messages use the
 * phone's bridge. If the wallet itself runs in a web browser, they are sent between the page's iframe and the wallet's
 * window.
 */
import type { Introduction, PageMessage, ViewMessage } from '../../src/platform/pageView/protocol';

/**
 * The account and settings that the scripts start with. Defined only on phones, where the app inserts them before the
 * scripts, so that the page has its account immediately. A page in an iframe receives them later, in a message.
 */
declare const INTRODUCTION: Introduction | undefined;

interface PhoneBridge {
  postMessage(text: string): void;
}

const phone = (window as { ReactNativeWebView?: PhoneBridge }).ReactNativeWebView;
/**
 * The wallet's window, if this page runs in an iframe directly within that window. Null if the page isn't in an iframe,
 * or if it is in an iframe of another page.
 */
const outer = window !== window.top && window.parent === window.top ? window.parent : null;

/** A random id for this load of the page. The web view sends its answers only to the load that asked. */
const load = crypto.getRandomValues(new Uint32Array(4)).join('');

const listeners = new Set<(message: ViewMessage) => void>();
export const listen = (listener: (message: ViewMessage) => void) => void listeners.add(listener);

const notifyListeners = (message: ViewMessage) => {
  for (const listener of listeners) listener(message);
};

/**
 * Opens the connection over the phone's bridge. Frames within the page can use the bridge, too, and could pose as the
 * page. So the web view accepts only messages that begin with a key, and sends that key to the main page alone.
 */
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
  // A phone that goes back may show the page from its memory. The key then belongs to the page that was shown since, so
  // this page asks for a new one.
  window.addEventListener('pageshow', ({ persisted }) => {
    if (!persisted) return;
    key = undefined;
    bridge.postMessage(load);
  });
  return (text: string) => (key ? bridge.postMessage(key + text) : waiting.push(text));
}

function openFrameWire(wallet: Window) {
  window.addEventListener('message', ({ source, data }) => {
    if (source !== wallet || typeof data !== 'string') return;
    try {
      const message = JSON.parse(data);
      if (typeof message?.type === 'string') notifyListeners(message);
    } catch {
      // Ignores texts that aren't JSON, because the wallet sends only JSON.
    }
  });
  return (text: string) => wallet.postMessage(text, '*');
}

/** False outside the wallet's browser, where nothing receives the messages. */
export const isShownByWallet = Boolean(phone ?? outer);
export const isFramed = !phone;

const post = phone ? openPhoneWire(phone) : outer ? openFrameWire(outer) : () => {};
export const say = (message: PageMessage) => void post(JSON.stringify({ load, ...message }));

export const introduction = typeof INTRODUCTION === 'undefined' ? undefined : INTRODUCTION;

const asked = new Map<number, (reply: unknown) => void>();
let last = 0;
/**
 * `waitingForUser` counts this script's requests that wait for the user's decision. `isWalletAsking` is true while the
 * wallet reports that it is asking the user.
 */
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

/** Sends a request that the user has to decide on. Resolves with the wallet's reply. */
export async function askUser(question: Question): Promise<unknown> {
  waitingForUser += 1;
  try {
    return await send(question);
  } finally {
    waitingForUser -= 1;
  }
}

/**
 * The web view stops a page that sends too many messages a second, and some pages send a thousand calls at once. So at
 * most 16 calls run at the same time, and each keeps its slot for at least 50 milliseconds.
 */
const MOST_AT_ONCE = 16;
const MIN_CALL_TIME = 50;
let freeSlots = MOST_AT_ONCE;
const queue: (() => void)[] = [];

/** Sends a request that the wallet handles without asking the user. Resolves with the wallet's reply. */
export async function askWallet(question: Question): Promise<unknown> {
  if (freeSlots > 0) freeSlots -= 1;
  else await new Promise<void>((resolve) => queue.push(resolve));
  const rest = new Promise((resolve) => setTimeout(resolve, MIN_CALL_TIME));
  try {
    return await send(question);
  } finally {
    void rest.then(() => {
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
