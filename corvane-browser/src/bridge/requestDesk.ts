/**
 * Decides which requests of a page reach the user. Only one request can be pending at a time, and no request is
 * accepted while something covers the page. The URL of the requesting site comes from the web view, because a page
 * could name another site. When another page is loaded, the pending request of the previous page is cancelled.
 */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BUSY, NODE_FAILED, ProviderError, UNAUTHORIZED } from '../../page/errors';
import { isJSON } from '../base/formats';
import {
  type BrowserProviderProps,
  CANCELLED,
  type DappReply,
  type DappRequest,
  type PageCall,
  type ReplyToPage,
  refusal,
} from '../types';
import { answerOrPrepare } from './pageCalls';

type Host = Pick<BrowserProviderProps, 'address' | 'onSign' | 'onRequestAction' | 'onChooseAccount' | 'onRequestGone'>;

interface Options {
  /** Returns the current account and the current callbacks of `BrowserProvider`. */
  host(): Host;
  /** The URL of the page, as the web view reports it. */
  url(): string;
  isCovered(): boolean;
  postSign(eventId: string, reply: DappReply): void;
  postAction(callId: string, reply: DappReply): void;
  tellAsking(isAsking: boolean): void;
  /** Calls `next` after the next render, when everything that has happened so far is on the screen. */
  whenRendered(next: () => void): void;
}

/**
 * Milliseconds after a refusal in which repeated requests of the page are limited. Gives the user enough time to leave
 * a page that asks again and again.
 */
const TIME_TO_LEAVE = 10_000;
/**
 * After a refusal, the user is asked about at most this many further requests, if each comes within `TIME_TO_LEAVE` of
 * the previous refusal. More requests are refused without asking the user.
 */
const MOST_TRIES = 3;

/** The methods by which pages request an account, with the chain of the account. */
const CHOICES = new Map<string, CoinId>([
  ['eth_requestAccounts', COIN.ETH],
  ['tron_requestAccounts', COIN.TRX],
]);

const isOf = (family: CoinId, address: string) => address.startsWith(family === COIN.TRX ? 'T' : '0x');

export function createRequestDesk(options: Options) {
  /** The request that waits for the user's decision. `isAsked` is true once the user has been shown the request. */
  let pending: { reply: ReplyToPage; isAsked: boolean } | undefined;
  /**
   * The number of pages loaded so far. If it has changed while a call was processed, the page that made the call is
   * gone.
   */
  let pageCount = 0;
  /** The number of requests that the user has refused in a row, each soon after the previous one. */
  let refusalCount = 0;
  /** The time at which the user last refused a request. */
  let refusedAt = 0;
  const isSoonAfterRefusal = () => Date.now() - refusedAt < TIME_TO_LEAVE;

  /**
   * Ends the pending request. If the user has already been shown the request, the sign card sends the reply, because
   * the transaction may already be signed and broadcast.
   */
  function close() {
    if (pending?.isAsked) options.host().onRequestGone?.();
    else pending?.reply(CANCELLED);
  }

  /** Counts a refusal. An allowed request ends the count. */
  function countDecision(isRefused: boolean, isRepeated: boolean) {
    if (!isRefused) {
      refusalCount = 0;
      return;
    }
    // The previous refusal may also have come after this request: when a page is replaced, the next page can ask before
    // the request of the previous one has ended.
    refusalCount = isRepeated || isSoonAfterRefusal() ? refusalCount + 1 : 1;
    refusedAt = Date.now();
  }

  /**
   * Passes a request to the user. If a rule forbids that, `send` gets the refusal immediately. `ask` shows the request
   * and receives a function that sends the reply. Only the first call of that function has an effect.
   */
  function askUser(send: ReplyToPage, hasAccount: boolean, ask: (reply: ReplyToPage) => void) {
    if (!hasAccount) return send(refusal(UNAUTHORIZED, 'No account of this chain is chosen.'));
    if (options.isCovered()) return send(CANCELLED);
    if (pending) return send(refusal(BUSY, 'The wallet is asking already.'));
    const isRepeated = isSoonAfterRefusal();
    if (isRepeated && refusalCount > MOST_TRIES) return send(CANCELLED);
    let isAnswered = false;
    const reply: ReplyToPage = (answer, isAutomatic) => {
      if (isAnswered) return;
      isAnswered = true;
      if (pending === request) {
        pending = undefined;
        options.tellAsking(false);
      }
      // An automatic signature isn't the user's decision. If it ended the count, a page could mix such requests with
      // payment requests, and the user would never have the time to leave.
      if (request.isAsked && !isAutomatic) countDecision(Boolean(Object(answer).error), isRepeated);
      send(answer);
    };
    const request = { reply, isAsked: false };
    pending = request;
    options.tellAsking(true);
    // Waits for the next render. A page can send a request as soon as it starts, when the warning that covers a
    // dangerous site isn't rendered yet.
    options.whenRendered(() => {
      if (pending !== request) return;
      if (options.isCovered()) return reply(CANCELLED);
      request.isAsked = true;
      ask(reply);
    });
  }

  /**
   * Gives the page the address of an account of the chain `family`. If the current account belongs to another chain,
   * the user is asked to choose an account. The page then gets the account that is selected, or a refusal if that
   * account still belongs to another chain.
   */
  function chooseAccount(family: CoinId, send: ReplyToPage) {
    const answer = () => {
      const { address } = options.host();
      return isOf(family, address) ? { result: [address], error: null } : CANCELLED;
    };
    if (isOf(family, options.host().address)) return send(answer());
    askUser(send, true, (reply) => {
      const replyNow = () => options.whenRendered(() => reply(answer()));
      options.host().onChooseAccount(family, options.url()).then(replyNow, replyNow);
    });
  }

  return {
    /** Handles a TRON page's request to sign. `message` is the page's own text, so it can contain anything. */
    sign(message: string) {
      const { address, onSign } = options.host();
      const request: DappRequest = { url: options.url(), type: 'contract', data: message };
      if (!isJSON(message)) return pending || options.isCovered() ? undefined : onSign(request, null, null);
      const { data, eventId, version } = Object(JSON.parse(message));
      request.data = data;
      if (typeof data === 'string') request.type = 'signup';
      if (version === 2) request.version = 2;
      askUser(
        (reply) => options.postSign(eventId, reply),
        isOf(COIN.TRX, address),
        (reply) => options.host().onSign(request, reply, eventId),
      );
    },

    async call(payload: string) {
      if (!isJSON(payload)) return;
      const call: PageCall = { ...Object(JSON.parse(payload)), family: COIN.ETH, url: options.url() };
      const send: ReplyToPage = (reply) => options.postAction(String(call.id), reply);
      const choice = CHOICES.get(call.method);
      if (choice) return chooseAccount(choice, send);
      const pageCountBefore = pageCount;
      try {
        const { address } = options.host();
        const account = isOf(COIN.ETH, address) ? address : '';
        const prepared = await answerOrPrepare(call, account, (result) => send({ result, error: null }));
        if (!prepared || pageCountBefore !== pageCount) return;
        if (address !== options.host().address) throw new ProviderError(UNAUTHORIZED, 'Another account was chosen.');
        const ask = (reply: ReplyToPage) => options.host().onRequestAction(prepared, reply);
        // `personal_ecRecover` finds out who signed a message and doesn't ask the user. So it must not go through
        // `askUser`: its success would end the count of refused requests.
        if (call.method === 'personal_ecRecover') return ask(send);
        askUser(send, isOf(COIN.ETH, options.host().address), ask);
      } catch (error) {
        const { code, message, data } =
          error instanceof ProviderError ? error : new ProviderError(NODE_FAILED, 'The wallet could not ask.');
        send(refusal(code, message, data));
      }
    },

    /** Cancels the pending request. Called when something covers the page. */
    close,

    /** Cancels the pending request of the previous page. Called when another page is loaded. */
    pageChanged() {
      pageCount += 1;
      close();
      pending = undefined;
    },
  };
}
