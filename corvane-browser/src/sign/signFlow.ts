/**
 * The way of a signing request through the sign card. One request is in hand at a time, from its arrival until it is
 * answered; every other is refused at once. What stands on the card is what is signed, for the account it was shown to.
 */
import { COIN } from '@wallet-sdk/coins';
import { MAX_FIELDS } from '@wallet-sdk/evm/typedData';
import { isPinAsked } from '@/platform/navigation/navigation';
import { observedValue } from '@/platform/observedValue';
import { tryToOpenStore } from '@/wallet/secretsController';
import { BUSY, FAILED, INVALID } from '../../page/errors';
import { CANCELLED, type DappReply, type DappRequest, type ReplyToPage, refusal } from '../types';
import { autoSignList } from './autoSignList';
import { DApp } from './DApp';
import { getEstimatedFee } from './estimatedFee';
import { INVALID_TX, type SignedField, type Signer } from './signer';
import { TronSigner } from './TronSigner';

type Face = 'details' | 'pin' | 'durations';

export interface Card {
  /** Nothing while the card is away. */
  signer: Signer | null;
  face: Face;
  /** Which face the card's back side shows, also while it is turned away. */
  back: Exclude<Face, 'details'>;
  isAutoSign: boolean;
  /** The card is away, and what was meant for it still reaches no page. */
  isCovering: boolean;
}

interface Options {
  /** Moves the card in or out. */
  slide(isIn: boolean): Promise<void>;
  /** Tells the user that nothing was signed. */
  alert(): void;
}

interface Job {
  account: string;
  reply: ReplyToPage | null;
  signer?: Signer;
  /** The user has decided: nothing else counts any more. */
  isDecided?: boolean;
  /** It may be on its way. */
  isSigning?: boolean;
  isAnswered?: boolean;
}

const AWAY: Card = { signer: null, face: 'details', back: 'durations', isAutoSign: false, isCovering: false };
/** How long the card takes to turn. */
export const TURN_TIME = 300;
/** Until somebody who is typing the PIN has noticed that the card is gone. */
const COVER_TIME = 1500;

const countFields = (fields: readonly SignedField[]): number =>
  fields.reduce((sum, { value }) => sum + 1 + (Array.isArray(value) ? countFields(value) : 0), 0);

/** By its host name a site keeps its permissions. Without encryption anybody may answer under that name: those are others. */
function hostOf({ url }: Signer): string {
  const host = url?.hostname ?? '';
  return host && url?.protocol === 'http:' ? `http://${host}` : host;
}

/** Null without a fee to offer. */
async function signerFor(request: DappRequest, account: string): Promise<Signer | null> {
  if (request.family !== COIN.ETH) return new TronSigner(request, account);
  if (request.type === 'signup') return new DApp(request);
  const fee = await getEstimatedFee().catch(() => null);
  return fee && new DApp({ ...request, fee });
}

export function createSignFlow({ slide, alert }: Options) {
  const card = observedValue(AWAY);
  const change = (changes: Partial<Card>) => card.set({ ...card.get(), ...changes });
  let job: Job | null = null;
  /** The last PIN that was accepted, while it may sign further requests of its account. Never written anywhere. */
  let savedPin: { pin: string; account: string } | null = null;
  /** How often the user has turned back from the PIN. */
  let backCount = 0;

  function finish(own: Job, reply: DappReply) {
    if (own.isAnswered) return;
    own.isAnswered = true;
    if (job === own) {
      job = null;
      card.set(AWAY);
    }
    own.reply?.(reply);
  }

  function fail(own: Job, code: number) {
    if (job === own) {
      savedPin = null;
      alert();
    }
    finish(own, refusal(code, code === INVALID ? INVALID_TX : 'The wallet could not sign.'));
  }

  const isPermitted = (signer: Signer) =>
    signer.canAutoSign && autoSignList.isValid(hostOf(signer), signer.contractAddress);

  async function answer(own: Job, signer: Signer, pin: string) {
    own.isSigning = true;
    finish(own, await signer.sign(pin, own.account));
  }

  async function trySign(request: DappRequest, account: string, reply: ReplyToPage | null): Promise<void> {
    if (job) return reply?.(refusal(BUSY, 'The wallet is asking already.'));
    const own: Job = { account, reply };
    job = own;
    try {
      const signer = await signerFor(request, account);
      if (!signer) return finish(own, refusal(FAILED, 'Nobody knows what a transaction costs now.'));
      // Whoever can't be named gets nothing either.
      if (!signer.isReadable || !hostOf(signer) || countFields(signer.details) > MAX_FIELDS)
        throw new Error(INVALID_TX);
      own.signer = signer;
      const isAutoSign = isPermitted(signer);
      // The lock may have come since the page asked: then the user decides behind it.
      if (isAutoSign && savedPin?.account === account && !isPinAsked()) {
        if (job === own) await answer(own, signer, savedPin.pin);
        return;
      }
      await signer.prepare();
      if (job !== own) return;
      card.set({ ...AWAY, signer, isAutoSign });
      await slide(true);
    } catch {
      // What was read can be asked for; whatever failed then, failed in the wallet.
      fail(own, own.signer ? FAILED : INVALID);
    }
  }

  /** The first decision counts, whether it comes from a button, the back key or a finger. */
  async function leave(own: Job): Promise<boolean> {
    if (own.isDecided || job !== own) return false;
    own.isDecided = true;
    await slide(false);
    return job === own;
  }

  async function refuse() {
    const own = job;
    if (own && (await leave(own))) finish(own, CANCELLED);
  }

  async function sign(own: Job, signer: Signer, pin: string) {
    if (!(await leave(own))) return;
    try {
      savedPin = isPermitted(signer) ? { pin, account: own.account } : null;
      card.set(AWAY);
      await answer(own, signer, pin);
    } catch {
      fail(own, FAILED);
    }
  }

  /**
   * Answers whether it was right; fails when nobody can tell. A right one signs, unless the user has turned away from
   * it meanwhile.
   */
  async function takePin(pin: string): Promise<boolean> {
    const { signer } = card.get();
    const [own, turn] = [job, backCount];
    if (!(await tryToOpenStore(pin))) return false;
    if (own && signer && card.get().signer === signer && turn === backCount) sign(own, signer, pin);
    return true;
  }

  /**
   * The page that asked is gone or covered, or says so to hear the rest of the PIN; or another account was chosen. What is
   * on its way gets its own answer: a page that is still there would pay again.
   */
  function cancel() {
    if (job?.isSigning) job = null;
    if (!job) return;
    const isTyping = card.get().face === 'pin';
    finish(job, CANCELLED);
    if (!isTyping) return;
    change({ isCovering: true });
    setTimeout(() => change({ isCovering: false }), COVER_TIME);
  }

  return {
    get: card.get,
    subscribe: card.subscribe,
    trySign,
    takePin,
    reject: refuse,
    confirm: () => change({ face: 'pin', back: 'pin' }),

    back() {
      if (card.get().face === 'details') return refuse();
      backCount += 1;
      if (card.get().face === 'durations') change({ isAutoSign: false });
      change({ face: 'details' });
    },

    toggle(isOn: boolean) {
      const { signer } = card.get();
      if (!signer) return;
      if (isOn) return change({ face: 'durations', back: 'durations', isAutoSign: true });
      change({ face: 'details', back: 'durations', isAutoSign: false });
      autoSignList.remove(hostOf(signer), signer.contractAddress);
    },

    /** The permission counts from now on, also when this request is rejected. */
    allow(duration: number) {
      const { signer } = card.get();
      if (!signer) return;
      change({ face: 'details', isAutoSign: true });
      autoSignList.add(hostOf(signer), signer.contractAddress, Date.now() + duration);
      // The back side changes once it can't be seen.
      setTimeout(() => {
        if (card.get().signer === signer && card.get().face === 'details') change({ back: 'pin' });
      }, TURN_TIME);
    },

    cancel,
  };
}
