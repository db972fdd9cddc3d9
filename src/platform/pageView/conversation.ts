/**
 * Handles the messages between the page view and the wallet script in a page. A `Carrier` transports them:
 * `phoneView.ts` on phones, `frameView.ts` in a browser. The carrier guarantees that a message comes from the page and
 * not from an iframe inside it, and which origin the page has. Everything else in a message may be forged by a
 * malicious page.
 */
import { logError } from '@/config/logging';
import { setting } from '@/config/settings';
import { originOf, readMessage } from './messageShapes';
import type { Introduction, NamedMessage, ViewMessage } from './protocol';
import type { CorvaneBrowserProps, PageEvent, PagePlace } from './types';

/** Returns the data about the wallet that is sent to every page. */
export const introduce = ({
  address,
  devMode = false,
}: Pick<CorvaneBrowserProps, 'address' | 'devMode'>): Introduction => ({
  address,
  devMode,
  tronNode: setting('TRON_NODE'),
});

type Events = {
  [Name in keyof CorvaneBrowserProps as Name extends `on${string}` ? Name : never]-?: NonNullable<
    CorvaneBrowserProps[Name]
  > extends (event: PageEvent<infer Payload>) => void
    ? Payload
    : never;
};

export type Emit = <Name extends keyof Events>(name: Name, payload: Events[Name]) => void;

export interface Carrier {
  /** Sends a message to the page load `load`. Does nothing if the page now has another origin. */
  send(message: ViewMessage, origin: string, load: string): void;
  emit: Emit;
  introduce(): Introduction;
  place(): PagePlace;
  /**
   * Whether the wallet shows the page under its own URL. Otherwise the page's requests are refused. Not needed by a
   * carrier that removes a page as soon as another URL is opened.
   */
  isHeard?(): boolean;
  /**
   * Whether the page has loaded completely. A small page, or one from an iPhone's memory, sends `hello` only then. Not
   * needed by a carrier that reports the end of a load after `hello` itself.
   */
  isLoaded?(): boolean;
  /**
   * Called when the page has reported its URL. `isStep` is true if the navigation added an entry to the browser's
   * history.
   */
  arrive(url: string, isStep: boolean): void;
  /** Called when the page is left. The URL of the next page is unknown until that page sends `hello`. */
  leave(): void;
  /**
   * Called when a page in an iframe wants to open a URL of another site. The page view opens it, because the page
   * can't.
   */
  go(url: string): void;
  walk(steps: number): void;
  /**
   * Called when a page reports that it couldn't show a site. Only the wrapper page may report this (see `frames.ts`).
   */
  fail(message: string, origin: string): void;
  /** Stops the page, because it sends too many messages. `reason` is shown to the user. */
  stop(reason: string): void;
}

/** Answers the requests of a page that isn't visible. 4900 is the code of EIP-1193 for a provider without a connection. */
const UNHEARD = { error: { code: 4900, message: "The wallet doesn't answer hidden pages." } };

const MAX_MESSAGES_PER_SECOND = 500;
const SECOND = 1000;

const pictures = (list: readonly string[]) => list.filter((url) => originOf(url) && url.length < 2000).slice(0, 10);

export function createConversation(carrier: Carrier) {
  const { send, emit, introduce, place, isHeard = () => true, isLoaded = () => false } = carrier;
  let page: { load: string; origin: string } | undefined;
  let second = 0;
  let messageCount = 0;

  /** Counts a message. Returns false and stops the page if it has sent more than `MAX_MESSAGES_PER_SECOND`. */
  function count(): boolean {
    const now = Math.floor(Date.now() / SECOND);
    messageCount = now === second ? messageCount + 1 : 1;
    second = now;
    if (messageCount > MAX_MESSAGES_PER_SECOND) carrier.stop('The page asked too much.');
    return messageCount <= MAX_MESSAGES_PER_SECOND;
  }

  /**
   * Accepts a reported URL only if it has the page's real origin, and otherwise uses that origin alone. So a malicious
   * page can't pretend to be another site. User names are removed from the URL, because
   * `https://bank.example@evil.test` looks like a page of bank.example.
   */
  function arrive({ url, isStep }: { url: string; isStep: boolean }, origin: string) {
    const { pathname, search, hash } = new URL(originOf(url) === origin ? url : origin);
    carrier.arrive(origin + pathname + search + hash, isStep);
  }

  function carryOut(message: NamedMessage, origin: string) {
    const { load } = message;
    if (message.type === 'bye') return carrier.leave();
    if (message.type === 'moved') {
      arrive(message, origin);
      return emit('onNavigationStateChange', place());
    }
    if (!isHeard()) {
      if ('id' in message) send({ type: 'answer', id: message.id, reply: UNHEARD }, origin, load);
      return;
    }
    switch (message.type) {
      case 'about': {
        const { title, description, images, favicons } = message;
        return emit('onGetMetaData', {
          url: place().url,
          title: title.slice(0, 300),
          description: description.slice(0, 1000),
          images: pictures(images),
          favicons: pictures(favicons),
        });
      }
      case 'sign': {
        const { id, data, version } = message;
        return emit('onSign', { message: JSON.stringify({ eventId: `${load}/${id}`, data, version }) });
      }
      case 'call': {
        const { id, method, params } = message;
        return emit('onRequestAction', { payload: JSON.stringify({ id: `${load}/${id}`, method, params }) });
      }
      case 'open':
        return emit('onOpenNewTab', { url: message.url });
      case 'go':
        return carrier.go(message.url);
      case 'failed':
        return carrier.fail(message.message.slice(0, 300), origin);
      case 'walk':
        return carrier.walk(message.steps);
      case 'close':
        return emit('onRedirectToWallet', {});
      case 'console':
        return introduce().devMode && emit('onConsole', message.value);
    }
  }

  function handleMessage(message: NamedMessage, origin: string) {
    if (message.type === 'hello') {
      page = { load: message.load, origin };
      arrive(message, origin);
      send({ type: 'welcome', ...introduce() }, origin, page.load);
      if (!isHeard()) return;
      emit('onLoadStart', place());
      emit('onNavigationStateChange', place());
      if (isLoaded()) emit('onLoadEnd', place());
    } else if (page?.load === message.load && page.origin === origin) carryOut(message, origin);
  }

  return {
    /**
     * Carriers call this for messages that they handle without `receive`, so that these count towards the limit, too.
     */
    count,
    /**
     * Called when the user leaves a page. Its messages don't count towards the limit of the next page, which would
     * otherwise be stopped if both pages send messages in the same second.
     */
    startCount() {
      messageCount = 0;
    },
    /**
     * Handles a message from the page. Catches all errors, because an uncaught error in a native event handler would
     * crash the app on phones.
     */
    receive(text: unknown, sender: string) {
      try {
        const message = count() && readMessage(text);
        const origin = originOf(sender);
        if (message && origin) handleMessage(message, origin);
      } catch (error) {
        logError('pe_browser_message_error', error);
      }
    },
    /**
     * Sends the page the answer to a request. `id` is "load/number": the page load that sent the request, and the
     * number of the request. Sends nothing if another page has been loaded since.
     */
    answer(id: string, reply: string) {
      const [load, own] = id.split('/');
      if (page && page.load === load)
        send({ type: 'answer', id: Number(own), reply: JSON.parse(reply) }, page.origin, load);
    },
    /** Sends the page the wallet's data again. Called when the user has switched to another account. */
    introduce(introduction: Introduction) {
      if (page) send({ type: 'welcome', ...introduction }, page.origin, page.load);
    },
    /** Tells the page whether the wallet is asking the user to decide on one of its requests. */
    tellAsking(isAsking: boolean) {
      if (page) send({ type: 'asking', isAsking }, page.origin, page.load);
    },
    forget() {
      if (page) send({ type: 'forget' }, page.origin, page.load);
    },
    /** Called when the page is gone and the next one hasn't sent `hello` yet. Until then, no messages are sent. */
    end() {
      page = undefined;
    },
    /**
     * Called when the page is probably gone, but the carrier isn't sure. Asks the page to send `hello` again in case it
     * is still there.
     */
    doubt() {
      if (page) send({ type: 'greet' }, page.origin, page.load);
      page = undefined;
    },
  };
}
