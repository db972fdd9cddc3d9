/** What the providers of both chains share: the accounts, the chain, the events and the errors of EIP-1193. */
import type { Introduction } from '../../src/platform/pageView/protocol';
import { ProviderError, REJECTED, UNAUTHORIZED, UNKNOWN_CHAIN } from './errors';
import { ask, given, listen } from './wire';

interface Reply {
  result?: unknown;
  error?: { code?: number; message?: string; data?: unknown } | string | null;
}

/** Asks the wallet for what the page's script can't do by itself. */
export async function call(method: string, params: unknown): Promise<unknown> {
  const { result, error } = (await ask({ type: 'call', method, params })) as Reply;
  if (!error) return result;
  const { code = REJECTED, message, data } = typeof error === 'string' ? { message: error } : error;
  throw new ProviderError(code, message ?? 'The wallet refused.', data);
}

interface Request {
  method: string;
  params?: readonly unknown[] | object;
}

interface Chain {
  name: string;
  chainId: string;
  /** Whether an address is one of this chain. */
  owns(address: string): boolean;
  /** What else pages may ask. */
  answer(request: Request, account: string | undefined): Promise<unknown>;
}

type Listener = (payload: unknown) => void;

export function createProvider({ name, chainId, owns, answer }: Chain) {
  const listeners = new Map<string, Set<Listener>>();
  let account: string | undefined;
  let welcome = () => {};
  /** In a frame the account comes a moment after the page. */
  const isWelcome = new Promise<void>((resolve) => {
    welcome = resolve;
  });

  function emit(event: string, payload: unknown) {
    for (const listener of [...(listeners.get(event) ?? [])]) {
      // One listener that fails keeps nothing from the others.
      setTimeout(() => listener(payload));
    }
  }

  function meet({ address }: Introduction) {
    const next = owns(address) ? address : undefined;
    welcome();
    if (next === account) return;
    account = next;
    emit('accountsChanged', account ? [account] : []);
  }

  if (given) meet(given);
  listen((message) => {
    if (message.type === 'welcome') meet(message);
  });
  isWelcome.then(() => emit('connect', { chainId }));

  async function request({ method, params }: Request): Promise<unknown> {
    await isWelcome;
    const accounts = account ? [account] : [];
    switch (method) {
      case 'eth_requestAccounts':
        if (!account) throw new ProviderError(UNAUTHORIZED, `Choose an account of ${name} in the wallet first.`);
        return accounts;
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

  const provider = {
    request,
    on(event: string, listener: Listener) {
      listeners.set(event, (listeners.get(event) ?? new Set()).add(listener));
      return provider;
    },
    removeListener(event: string, listener: Listener) {
      listeners.get(event)?.delete(listener);
      return provider;
    },
  };
  return provider;
}

/** Lies on the window for good: the page may use it, not replace it. */
export const offer = (name: string, value: unknown) => Object.defineProperty(window, name, { value, enumerable: true });
