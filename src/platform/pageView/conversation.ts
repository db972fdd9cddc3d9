/**
 * The view's side of its talk with the page's wallet script, whatever carries it. The carrier vouches for the sender's
 * origin and for its being the page itself, not a frame within; everything else is only the page's word.
 */
import { logError } from '@/config/logging';
import { setting } from '@/config/settings';
import { originOf, readMessage } from './messageShapes';
import type { Introduction, NamedMessage, ViewMessage } from './protocol';
import type { CorvaneBrowserProps, PageEvent, PagePlace } from './types';

/** What pages are told of the wallet. */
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

export type Tell = <Name extends keyof Events>(name: Name, payload: Events[Name]) => void;

export interface Carrier {
  /** To the page itself, if it still has that origin. */
  say(message: ViewMessage, origin: string, load: string): void;
  tell: Tell;
  introduce(): Introduction;
  place(): PagePlace;
  /** The page said where it is; `isStep` when the user can go back from here. */
  arrive(url: string, isStep: boolean): void;
  /** The page ends. Unless the next one says hello, nobody knows where the view is. */
  leave(): void;
  /** The page leads elsewhere, which the view must do for it. */
  go(url: string): void;
  walk(steps: number): void;
  /** The page says that it can't be shown. */
  fail(message: string, origin: string): void;
  /** The page goes on asking faster than anybody could answer. */
  stop(reason: string): void;
}

const MOST_MESSAGES = 500;
const SECOND = 1000;

const pictures = (list: readonly string[]) => list.filter((url) => originOf(url) && url.length < 2000).slice(0, 10);

export function createConversation(carrier: Carrier) {
  const { say, tell, introduce, place } = carrier;
  let page: { load: string; origin: string } | undefined;
  let second = 0;
  let heard = 0;

  /** Answers false once that is too much. */
  function count(): boolean {
    const now = Math.floor(Date.now() / SECOND);
    heard = now === second ? heard + 1 : 1;
    second = now;
    if (heard > MOST_MESSAGES) carrier.stop('The page asked too much.');
    return heard <= MOST_MESSAGES;
  }

  /** A page may name another path of its own site, no other site, nor write it so that it reads like one. */
  function arrive({ url, isStep }: { url: string; isStep: boolean }, origin: string) {
    const { pathname, search, hash } = new URL(originOf(url) === origin ? url : origin);
    carrier.arrive(origin + pathname + search + hash, isStep);
  }

  function carryOut(message: NamedMessage, origin: string) {
    const { load } = message;
    switch (message.type) {
      case 'moved':
        arrive(message, origin);
        return tell('onNavigationStateChange', place());
      case 'bye':
        return carrier.leave();
      case 'about': {
        const { title, description, images, favicons } = message;
        return tell('onGetMetaData', {
          url: place().url,
          title: title.slice(0, 300),
          description: description.slice(0, 1000),
          images: pictures(images),
          favicons: pictures(favicons),
        });
      }
      case 'sign': {
        const { id, data, version } = message;
        return tell('onSign', { message: JSON.stringify({ eventId: `${load}/${id}`, data, version }) });
      }
      case 'call': {
        const { id, method, params } = message;
        return tell('onRequestAction', { payload: JSON.stringify({ id: `${load}/${id}`, method, params }) });
      }
      case 'open':
        return tell('onOpenNewTab', { url: message.url });
      case 'go':
        return carrier.go(message.url);
      case 'failed':
        return carrier.fail(message.message.slice(0, 300), origin);
      case 'walk':
        return carrier.walk(message.steps);
      case 'close':
        return tell('onRedirectToWallet', {});
      case 'console':
        return introduce().devMode && tell('onConsole', message.value);
    }
  }

  function take(message: NamedMessage, origin: string) {
    if (message.type === 'hello') {
      page = { load: message.load, origin };
      arrive(message, origin);
      say({ type: 'welcome', ...introduce() }, origin, page.load);
      tell('onLoadStart', place());
      tell('onNavigationStateChange', place());
    } else if (page?.load === message.load && page.origin === origin) carryOut(message, origin);
  }

  return {
    /** For what reaches the carrier alone. */
    count,
    /** Whatever it makes of a page's words: an error in a phone's event ends the app. */
    hear(text: unknown, sender: string) {
      try {
        const message = count() && readMessage(text);
        const origin = originOf(sender);
        if (message && origin) take(message, origin);
      } catch (error) {
        logError('pe_browser_message_error', error);
      }
    },
    /** `id` is that of an event; whoever has been loaded since hears nothing. */
    answer(id: string, reply: string) {
      const [load, own] = id.split('/');
      if (page && page.load === load)
        say({ type: 'answer', id: Number(own), reply: JSON.parse(reply) }, page.origin, load);
    },
    /** Again, once the account has changed. */
    introduce() {
      if (page) say({ type: 'welcome', ...introduce() }, page.origin, page.load);
    },
    /** Whether something of the page waits for the user. */
    tellAsking(isAsking: boolean) {
      if (page) say({ type: 'asking', isAsking }, page.origin, page.load);
    },
    forget() {
      if (page) say({ type: 'forget' }, page.origin, page.load);
    },
    /** The page is gone, and no other has said hello. */
    end() {
      page = undefined;
    },
    /** The page seems to be gone; if it isn't, it says hello again. */
    doubt() {
      if (page) say({ type: 'greet' }, page.origin, page.load);
      page = undefined;
    },
  };
}
