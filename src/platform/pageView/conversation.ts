/**
 * The view's side of the messages between the view and a page's wallet script. A carrier transports them: one for
 * phones, one for browsers. The carrier guarantees the sender's origin, and that the sender is the page itself and not
 * a frame in it. Anything else in a message may be a lie.
 */
import { logError } from '@/config/logging';
import { setting } from '@/config/settings';
import { originOf, readMessage } from './messageShapes';
import type { Introduction, NamedMessage, ViewMessage } from './protocol';
import type { CorvaneBrowserProps, PageEvent, PagePlace } from './types';

/** Returns the data about the wallet that every page receives. */
export const introduce = ({ address, devMode = false }: CorvaneBrowserProps): Introduction => ({
  ...{ address, devMode },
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
  /** Sends a message to the page, if the page still has this origin. */
  send(message: ViewMessage, origin: string, load: string): void;
  emit: Emit;
  introduce(): Introduction;
  place(): PagePlace;
  /** Called when the page has reported its address. `isStep` is true if the user can go back from there. */
  arrive(url: string, isStep: boolean): void;
  /** Called when the page ends. Until the next page sends `hello`, the view's address is unknown. */
  leave(): void;
  /** Called when the page wants to open another address, which only the view can do. */
  go(url: string): void;
  walk(steps: number): void;
  /** Called when the page reports that it can't be shown. */
  fail(message: string, origin: string): void;
  /** Stops a page that sends more requests than anybody could answer. */
  stop(reason: string): void;
}

const MAX_MESSAGES_PER_SECOND = 500;
const SECOND = 1000;

const pictures = (list: readonly string[]) => list.filter((url) => originOf(url) && url.length < 2000).slice(0, 10);

export function createConversation(carrier: Carrier) {
  const { send, emit, introduce, place } = carrier;
  let page: { load: string; origin: string } | undefined;
  let second = 0;
  let messageCount = 0;

  /** Counts a message. If the page has sent too many within a second, stops the page and returns false. */
  function count(): boolean {
    const now = Math.floor(Date.now() / SECOND);
    messageCount = now === second ? messageCount + 1 : 1;
    second = now;
    if (messageCount > MAX_MESSAGES_PER_SECOND) carrier.stop('The page asked too much.');
    return messageCount <= MAX_MESSAGES_PER_SECOND;
  }

  /**
   * Accepts the address that a page reports only within the page's own site, so that the page can't pretend to be
   * another one. User names are removed from the address: `https://bank.example@evil.test` looks like another site.
   */
  function arrive({ url, isStep }: { url: string; isStep: boolean }, origin: string) {
    const { pathname, search, hash } = new URL(originOf(url) === origin ? url : origin);
    carrier.arrive(origin + pathname + search + hash, isStep);
  }

  function carryOut(message: NamedMessage, origin: string) {
    const { load } = message;
    switch (message.type) {
      case 'moved':
        arrive(message, origin);
        return emit('onNavigationStateChange', place());
      case 'bye':
        return carrier.leave();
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
      emit('onLoadStart', place());
      emit('onNavigationStateChange', place());
    } else if (page?.load === message.load && page.origin === origin) carryOut(message, origin);
  }

  return {
    /** Carriers use this, too, for messages that they handle by themselves. */
    count,
    /**
     * Handles a message from the page. All errors are caught, because an error in a phone's native event would end the
     * app.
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
     * Sends a page the answer to its request. `id` contains the number of the page load that asked, so that a page that
     * was loaded later receives nothing.
     */
    answer(id: string, reply: string) {
      const [load, own] = id.split('/');
      if (page && page.load === load)
        send({ type: 'answer', id: Number(own), reply: JSON.parse(reply) }, page.origin, load);
    },
    /** Sends the page the wallet's data again after the account has changed. */
    introduce() {
      if (page) send({ type: 'welcome', ...introduce() }, page.origin, page.load);
    },
    /** Tells the page whether one of its requests is waiting for the user. */
    tellAsking(isAsking: boolean) {
      if (page) send({ type: 'asking', isAsking }, page.origin, page.load);
    },
    forget() {
      if (page) send({ type: 'forget' }, page.origin, page.load);
    },
    /** Called when the page is gone and no other has sent `hello` yet. */
    end() {
      page = undefined;
    },
    /** Called when the page seems to be gone. If it is still there, it sends `hello` again. */
    doubt() {
      if (page) send({ type: 'greet' }, page.origin, page.load);
      page = undefined;
    },
  };
}
