/** The part that the Ethereum and the TRON provider share: accounts, chain, events and errors of EIP-1193. */
import type { Introduction } from '../../src/platform/pageView/protocol';
import { errorOf, INVALID, ProviderError, UNKNOWN_CHAIN } from './errors';
import { askUser, askWallet, introduction, listen } from './wire';

/** Sends a call to the wallet. Returns its result, or throws its error. */
export async function call(method: string, params: unknown, ask = askWallet): Promise<unknown> {
  const { result, error } = Object(await ask({ type: 'call', method, params }));
  if (error) throw errorOf(error);
  return result;
}

interface Request {
  method: string;
  params?: readonly unknown[] | object;
}

interface Chain {
  name: string;
  chainId: string;
  /** The method that lets the user choose an account of this chain in the wallet. */
  accountMethod: 'eth_requestAccounts' | 'tron_requestAccounts';
  /** Whether an address belongs to this chain. */
  owns(address: string): boolean;
  /** Handles the methods that differ between Ethereum and TRON. */
  answer(request: Request, account: string | undefined): Promise<unknown>;
  /** Called when the user has changed to another account and the page has no listener for `accountsChanged`. */
  onReplaced?(): void;
}

type Listener = (payload: unknown) => void;

export function createProvider({ name, chainId, accountMethod: choice, owns, answer, onReplaced }: Chain) {
  /** The listeners of each event. The boolean is true for a listener that is called only once. */
  const listeners = new Map<string, Map<Listener, boolean>>();
  let account: string | undefined;
  /** The last account of this chain. Kept while an account of another chain is chosen. */
  let lastAccount: string | undefined;
  let choosing: Promise<unknown> | undefined;
  let welcome = () => {};
  /**
   * Resolves when the wallet has sent the current account. For a page in an iframe, that is shortly after the page has
   * started.
   */
  const isIntroduced = new Promise<void>((resolve) => {
    welcome = resolve;
  });

  function emit(event: string, payload: unknown) {
    const own = listeners.get(event);
    for (const [listener, isOnce] of own ?? []) {
      if (isOnce) own?.delete(listener);
      // Each listener runs separately, so that an error in one doesn't stop the others.
      setTimeout(() => listener(payload));
    }
  }

  function updateAccount({ address }: Introduction) {
    const next = owns(address) ? address : undefined;
    welcome();
    if (next === account) return;
    account = next;
    const hasListener = Boolean(listeners.get('accountsChanged')?.size);
    emit('accountsChanged', account ? [account] : []);
    if (!account) return;
    // If the page is just requesting an account, it gets the new account as the result of its request and needs no
    // reload.
    if (lastAccount && lastAccount !== account && !hasListener && !choosing) onReplaced?.();
    lastAccount = account;
  }

  /**
   * Lets the user choose an account. If a page calls this twice at the same time, the user is asked only once, and both
   * calls get the same result.
   */
  function choose() {
    choosing ??= call(choice, [], askUser).finally(() => {
      choosing = undefined;
    });
    return choosing;
  }

  if (introduction) updateAccount(introduction);
  listen((message) => {
    if (message.type === 'welcome') updateAccount(message);
  });
  void isIntroduced.then(() => emit('connect', { chainId }));

  async function request(asked: Request): Promise<unknown> {
    // Pages can pass any value. A call without a method is refused here, because the web view would ignore it and the
    // page would wait forever.
    const { method, params } = Object(asked) as Request;
    if (typeof method !== 'string') throw new ProviderError(INVALID, 'The request names no method.');
    await isIntroduced;
    const accounts = account ? [account] : [];
    switch (method) {
      case 'eth_requestAccounts':
        return account ? accounts : choose();
      case 'eth_accounts':
        return accounts;
      case 'eth_chainId':
        return chainId;
      case 'wallet_switchEthereumChain': {
        const [wanted] = (params ?? []) as { chainId?: string }[];
        if (Number(wanted?.chainId) === Number(chainId)) return null;
        throw new ProviderError(UNKNOWN_CHAIN, `The wallet signs for ${name} alone.`);
      }
      default:
        return answer({ method, params }, account);
    }
  }

  function listenTo(event: string, listener: Listener, isOnce = false) {
    listeners.set(event, (listeners.get(event) ?? new Map()).set(listener, isOnce));
    return provider;
  }
  function removeListener(event: string, listener: Listener) {
    listeners.get(event)?.delete(listener);
    return provider;
  }

  const provider = {
    request,
    on: (event: string, listener: Listener) => listenTo(event, listener),
    removeListener,

    // Properties and methods from before EIP-1193, which older pages still use.
    chainId,
    get selectedAddress() {
      return account ?? null;
    },
    isConnected: () => true,
    enable: () => request({ method: 'eth_requestAccounts' }),
    once: (event: string, listener: Listener) => listenTo(event, listener, true),
    off: removeListener,
    removeAllListeners(event?: string) {
      if (event) listeners.delete(event);
      else listeners.clear();
      return provider;
    },
  };
  return provider;
}

/**
 * Defines a property on the window. Its value is created when the page first reads it. The page may declare a variable
 * with the same name or replace the value, because that affects only the page itself.
 */
export function offer(name: string, getValue: () => unknown) {
  const put = (value: unknown) =>
    Object.defineProperty(window, name, { value, writable: true, enumerable: true, configurable: true });
  const { configurable = true, value } = Object.getOwnPropertyDescriptor(window, name) ?? {};
  if (configurable)
    Object.defineProperty(window, name, { get: getValue, set: put, enumerable: true, configurable: true });
  // The page's scripts ran first and declared a variable with this name, but without a value. Sets the value.
  else if (value === undefined) Object.assign(window, { [name]: getValue() });
}
