/**
 * Who asks the wallet to sign, and whether they may: the page that the view itself says is there, one request at a time,
 * while nothing covers it. A new page takes the request of the last one with it.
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

interface Desk {
  /** As they are at this moment. */
  host(): Host;
  /** Where the view is. */
  url(): string;
  isCovered(): boolean;
  postSign(eventId: string, reply: DappReply): void;
  postAction(callId: string, reply: DappReply): void;
  tellAsking(isAsking: boolean): void;
  /** Calls back once everything that has happened so far is drawn. */
  whenRendered(next: () => void): void;
}

/** Milliseconds after a refusal that leave people enough time to press "home". */
const TIME_TO_LEAVE = 10_000;
/** The number of times that a page may ask again within that time. After that, it is refused without asking. */
const MOST_TRIES = 3;

/** What pages call when they want an account, and of which chain. */
const CHOICES = new Map<string, CoinId>([
  ['eth_requestAccounts', COIN.ETH],
  ['tron_requestAccounts', COIN.TRX],
]);

const isOf = (family: CoinId, address: string) => address.startsWith(family === COIN.TRX ? 'T' : '0x');

export function createRequestDesk(desk: Desk) {
  /** What waits for the user, and whether the card has it. */
  let pending: { reply: ReplyToPage; isAsked: boolean } | undefined;
  /** Grows with each. */
  let pageCount = 0;
  /** The last time that the user refused; 0 once the user has granted something. */
  let refusedAt = 0;
  let tries = 0;

  /** The card answers what it has: that may be on its way already. */
  function close() {
    if (pending?.isAsked) desk.host().onRequestGone?.();
    else pending?.reply(CANCELLED);
  }

  /** `ask` gets a reply that works once. */
  function askUser(send: ReplyToPage, hasAccount: boolean, ask: (reply: ReplyToPage) => void) {
    if (!hasAccount) return send(refusal(UNAUTHORIZED, 'No account of this chain is chosen.'));
    if (desk.isCovered()) return send(CANCELLED);
    if (pending) return send(refusal(BUSY, 'The wallet is asking already.'));
    tries = Date.now() - refusedAt < TIME_TO_LEAVE ? tries + 1 : 0;
    if (tries > MOST_TRIES) return send(CANCELLED);
    let isAnswered = false;
    const reply: ReplyToPage = (answer) => {
      if (isAnswered) return;
      isAnswered = true;
      if (pending === request) {
        pending = undefined;
        desk.tellAsking(false);
      }
      if (request.isAsked) refusedAt = Object(answer).error ? Date.now() : 0;
      send(answer);
    };
    const request = { reply, isAsked: false };
    pending = request;
    desk.tellAsking(true);
    // The page may have asked in its very first moment, before its warning stands.
    desk.whenRendered(() => {
      if (pending !== request) return;
      if (desk.isCovered()) return reply(CANCELLED);
      request.isAsked = true;
      ask(reply);
    });
  }

  /** It is the wallet's account that answers, however it was chosen: whoever leaves without one has refused. */
  function chooseAccount(family: CoinId, send: ReplyToPage) {
    const answer = () => {
      const { address } = desk.host();
      return isOf(family, address) ? { result: [address], error: null } : CANCELLED;
    };
    if (isOf(family, desk.host().address)) return send(answer());
    askUser(send, true, (reply) => {
      const replyNow = () => desk.whenRendered(() => reply(answer()));
      desk.host().onChooseAccount(family, desk.url()).then(replyNow, replyNow);
    });
  }

  return {
    /** `message` is the view's. */
    sign(message: string) {
      const { address, onSign } = desk.host();
      const request: DappRequest = { url: desk.url(), type: 'contract', data: message };
      if (!isJSON(message)) return pending || desk.isCovered() ? undefined : onSign(request, null, null);
      const { data, eventId, version } = Object(JSON.parse(message));
      request.data = data;
      if (typeof data === 'string') request.type = 'signup';
      if (version === 2) request.version = 2;
      askUser(
        (reply) => desk.postSign(eventId, reply),
        isOf(COIN.TRX, address),
        (reply) => desk.host().onSign(request, reply, eventId),
      );
    },

    async call(payload: string) {
      if (!isJSON(payload)) return;
      const call: PageCall = { ...Object(JSON.parse(payload)), family: COIN.ETH, url: desk.url() };
      const send: ReplyToPage = (reply) => desk.postAction(String(call.id), reply);
      const choice = CHOICES.get(call.method);
      if (choice) return chooseAccount(choice, send);
      const asking = pageCount;
      try {
        const { address } = desk.host();
        const account = isOf(COIN.ETH, address) ? address : '';
        const sorted = await answerOrPrepare(call, account, (result) => send({ result, error: null }));
        if (!sorted || asking !== pageCount) return;
        if (address !== desk.host().address) throw new ProviderError(UNAUTHORIZED, 'Another account was chosen.');
        const ask = (reply: ReplyToPage) => desk.host().onRequestAction(sorted, reply);
        // Reading who signed a message asks nobody, so a page can't end the count of its refusals with it.
        if (call.method === 'personal_ecRecover') return ask(send);
        askUser(send, isOf(COIN.ETH, desk.host().address), ask);
      } catch (error) {
        const { code, message, data } =
          error instanceof ProviderError ? error : new ProviderError(NODE_FAILED, 'The wallet could not ask.');
        send(refusal(code, message, data));
      }
    },

    /** Something covers the page. */
    close,

    /** Another page begins. */
    turnPage() {
      pageCount += 1;
      close();
      pending = undefined;
    },
  };
}
