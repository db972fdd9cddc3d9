/**
 * The steps of a signing request on the sign card. Only one request is handled at a time. Further requests are refused
 * immediately. The wallet signs exactly what the card showed, with the account that was selected at that time.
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
  /** The request on the card. Null while the card is hidden. */
  signer: Signer | null;
  face: Face;
  /** The content of the card's back side, even while the front is shown. */
  back: Exclude<Face, 'details'>;
  isAutoSign: boolean;
  /**
   * True for a moment after the card has closed while the user was typing the PIN. The empty layer of the card then
   * still covers the page, so that the page doesn't receive the remaining digits.
   */
  isCovering: boolean;
}

interface Options {
  /** Slides the card in or out. */
  slide(isIn: boolean): Promise<void>;
  /** Shows the user that signing failed. */
  alert(): void;
}

interface Job {
  account: string;
  reply: ReplyToPage | null;
  signer?: Signer;
  /** True once the user has confirmed or refused. Later decisions are ignored. */
  isDecided?: boolean;
  /** True once signing has begun. The transaction may already have been broadcast. */
  isSigning?: boolean;
  isAnswered?: boolean;
}

const AWAY: Card = { signer: null, face: 'details', back: 'durations', isAutoSign: false, isCovering: false };
/** Duration of the card's turn, in milliseconds. */
export const TURN_TIME = 300;
/**
 * How long the page stays covered, in milliseconds, after the card has closed while the user was typing the PIN. In
 * this time the user notices that the card is gone.
 */
const COVER_TIME = 1500;

const countFields = (fields: readonly SignedField[]): number =>
  fields.reduce((sum, { value }) => sum + 1 + (Array.isArray(value) ? countFields(value) : 0), 0);

/**
 * Returns the name under which a site's permissions are stored. Sites without HTTPS get a name of their own: anybody in
 * the same network can pose as such a site and must not get the permissions of the real one.
 */
function hostOf({ url }: Signer): string {
  const host = url?.hostname ?? '';
  return host && url?.protocol === 'http:' ? `http://${host}` : host;
}

/** Creates the signer for a request. Returns null if the current fees of an Ethereum transaction are unknown. */
async function signerFor(request: DappRequest, account: string): Promise<Signer | null> {
  if (request.family !== COIN.ETH) return new TronSigner(request, account);
  if (request.type === 'signup') return new DApp(request);
  const fee = await getEstimatedFee().catch(() => null);
  return fee && new DApp({ ...request, fee });
}

export function createSignFlow({ slide, alert }: Options) {
  const card = observedValue(AWAY);
  const change = (changes: Partial<Card>) => card.set({ ...card.get(), ...changes });
  let currentJob: Job | null = null;
  /**
   * The last correct PIN and its account, kept while the user allows further requests to be signed automatically. Never
   * stored on the device.
   */
  let savedPin: { pin: string; account: string } | null = null;
  /**
   * How often the user has gone back on the card. A PIN that was entered before the user went back doesn't sign the
   * request.
   */
  let backCount = 0;

  function finish(job: Job, reply: DappReply, isAutomatic = false) {
    if (job.isAnswered) return;
    job.isAnswered = true;
    if (currentJob === job) {
      currentJob = null;
      card.set(AWAY);
    }
    job.reply?.(reply, isAutomatic);
  }

  function fail(job: Job, code: number) {
    if (currentJob === job) {
      savedPin = null;
      alert();
    }
    finish(job, refusal(code, code === INVALID ? INVALID_TX : 'The wallet could not sign.'));
  }

  const isPermitted = (signer: Signer) =>
    signer.canAutoSign && autoSignList.isValid(hostOf(signer), signer.contractAddress);

  async function signAndReply(job: Job, signer: Signer, pin: string) {
    job.isSigning = true;
    finish(job, await signer.sign(pin, job.account), !job.isDecided);
  }

  async function trySign(request: DappRequest, account: string, reply: ReplyToPage | null): Promise<void> {
    if (currentJob) return reply?.(refusal(BUSY, 'The wallet is asking already.'));
    const job: Job = { account, reply };
    currentJob = job;
    try {
      const signer = await signerFor(request, account);
      if (!signer) return finish(job, refusal(FAILED, 'Nobody knows what a transaction costs now.'));
      // A request without a host name is refused as well, because the card couldn't show which site asks.
      if (!signer.isReadable || !hostOf(signer) || countFields(signer.details) > MAX_FIELDS)
        throw new Error(INVALID_TX);
      job.signer = signer;
      const isAutoSign = isPermitted(signer);
      // The PIN screen may have covered the wallet since the page asked. Then the request isn't signed automatically:
      // the user decides after unlocking.
      if (isAutoSign && savedPin?.account === account && !isPinAsked()) {
        if (currentJob === job) await signAndReply(job, signer, savedPin.pin);
        return;
      }
      await signer.prepare();
      if (currentJob !== job) return;
      card.set({ ...AWAY, signer, isAutoSign });
      await slide(true);
    } catch {
      // `job.signer` is set once the request has been read and accepted. An error after that is the wallet's fault, not
      // the page's.
      fail(job, job.signer ? FAILED : INVALID);
    }
  }

  /**
   * Records the user's decision and slides the card out. Returns false if the user had already decided or the request
   * has ended. So only the first decision counts, even if the user presses two buttons quickly.
   */
  async function leave(job: Job): Promise<boolean> {
    if (job.isDecided || currentJob !== job) return false;
    job.isDecided = true;
    await slide(false);
    return currentJob === job;
  }

  async function refuse() {
    const job = currentJob;
    if (job && (await leave(job))) finish(job, CANCELLED);
  }

  async function sign(job: Job, signer: Signer, pin: string) {
    if (!(await leave(job))) return;
    try {
      savedPin = isPermitted(signer) ? { pin, account: job.account } : null;
      card.set(AWAY);
      await signAndReply(job, signer, pin);
    } catch {
      fail(job, FAILED);
    }
  }

  /**
   * Checks a PIN and returns whether it is correct. Throws if the check itself fails. A correct PIN signs the request,
   * unless the user has gone back from the PIN entry in the meantime.
   */
  async function takePin(pin: string): Promise<boolean> {
    const { signer } = card.get();
    const job = currentJob;
    const backCountBefore = backCount;
    if (!(await tryToOpenStore(pin))) return false;
    if (job && signer && card.get().signer === signer && backCountBefore === backCount) void sign(job, signer, pin);
    return true;
  }

  /**
   * Cancels the current request. Called when the page is gone or covered, or when the account changes. A request that
   * is already being signed still gets its real reply. If it were cancelled, a page that is still there might let the
   * user pay again.
   *
   * A page can cancel its own request while the user is typing the PIN, in order to receive the remaining digits. So
   * the page stays covered for a moment.
   */
  function cancel() {
    if (currentJob?.isSigning) currentJob = null;
    if (!currentJob) return;
    const isTyping = card.get().face === 'pin';
    finish(currentJob, CANCELLED);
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

    /**
     * Allows further requests of this site and contract to be signed automatically for `duration` milliseconds. Applies
     * from now on, even if the user refuses the current request.
     */
    allow(duration: number) {
      const { signer } = card.get();
      if (!signer) return;
      change({ face: 'details', isAutoSign: true });
      void autoSignList.add(hostOf(signer), signer.contractAddress, Date.now() + duration);
      // Changes the back side only after the card has turned, when the user can't see it.
      setTimeout(() => {
        if (card.get().signer === signer && card.get().face === 'details') change({ back: 'pin' });
      }, TURN_TIME);
    },

    cancel,

    /**
     * Cancels the current request if it was made for another account than the selected one, because the user has seen
     * the request for that other account.
     */
    accountChanged(selected: string) {
      if (currentJob && currentJob.account !== selected) cancel();
    },
  };
}
