/** The page's Ethereum provider, as EIP-1193 defines it. EIP-6963 events announce the provider to the page. */
import { ProviderError, UNAUTHORIZED } from './errors';
import { call, createProvider, offer } from './provider';
import { askUser, askWallet } from './wire';

const ICON = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256"><linearGradient id="a" x2="1" y2="1"><stop stop-color="#EE3F71"/><stop offset="1" stop-color="#7D3FF1"/></linearGradient><rect width="256" height="256" rx="56" fill="url(#a)"/><path fill="#fff" transform="translate(30.7 34.6) scale(.76)" d="M44 112A84 84 0 1 1 128 196A18 18 0 0 1 128 160A48 48 0 1 0 80 112V208A18 18 0 0 1 44 208ZM128 90A22 22 0 1 0 128 134A22 22 0 1 0 128 90Z"/></svg>`;

/** Reads from the parameters of each signing method which account is to sign. */
const SIGNERS: Record<string, (params: readonly unknown[]) => unknown> = {
  eth_sendTransaction: ([transaction]) => (transaction as { from?: string } | undefined)?.from,
  personal_sign: ([, address]) => address,
  eth_sign: ([address]) => address,
  eth_signTypedData: ([address]) => address,
  eth_signTypedData_v3: ([address]) => address,
  eth_signTypedData_v4: ([address]) => address,
};

/** A JSON-RPC call, as older libraries pass it to `send` and `sendAsync`. */
interface Payload {
  id?: unknown;
  method: string;
  params?: readonly unknown[];
}
type Callback = (error: unknown, response?: object) => void;

const same = (one: unknown, other: unknown) => String(one).toLowerCase() === String(other).toLowerCase();

export function offerEthereum(): void {
  const provider = createProvider({
    name: 'Ethereum',
    chainId: '0x1',
    accountMethod: 'eth_requestAccounts',
    owns: (address) => address.startsWith('0x'),
    async answer({ method, params = [] }, account) {
      if (method === 'net_version') return '1';
      const signer = SIGNERS[method]?.(params as readonly unknown[]);
      if (method in SIGNERS && !account) throw new ProviderError(UNAUTHORIZED, 'No account of Ethereum is chosen.');
      if (signer && !same(signer, account)) throw new ProviderError(UNAUTHORIZED, 'Another account is chosen.');
      return call(method, params, method in SIGNERS ? askUser : askWallet);
    },
  });
  const responseTo = (payload: Payload, outcome: object) => ({ id: payload?.id, jsonrpc: '2.0', ...outcome });
  const respondToOne = async (payload: Payload) => responseTo(payload, { result: await provider.request(payload) });
  /**
   * Runs a single call or a batch of calls. In a batch, a call that fails gets an error as its response, and the other
   * calls keep their results.
   */
  async function respond(asked: Payload | Payload[]): Promise<object> {
    if (!Array.isArray(asked)) return respondToOne(asked);
    const responses = asked.map((payload) =>
      respondToOne(payload).catch(({ code, message, data }: ProviderError) =>
        responseTo(payload, { error: { code, message, data } }),
      ),
    );
    return Promise.all(responses);
  }
  const sendAsync = (asked: Payload | Payload[], callback: Callback) =>
    void respond(asked).then((response) => callback(null, response), callback);
  const send = (asked: string | Payload | Payload[], more?: Payload['params'] | Callback) => {
    if (typeof more === 'function') return sendAsync(asked as Payload | Payload[], more);
    return respond(typeof asked === 'string' ? { method: asked, params: more } : asked);
  };
  Object.assign(provider, { send, sendAsync });
  offer('ethereum', () => provider);

  const info = Object.freeze({
    // A random UUID of version 4. `crypto.randomUUID` doesn't exist on pages loaded over HTTP.
    uuid: '10000000-1000-4000-8000-100000000000'.replace(/[018]/g, (digit) =>
      (
        Number(digit) ^
        ((crypto.getRandomValues(new Uint8Array(1))[0] as number) & (15 >> (Number(digit) / 4)))
      ).toString(16),
    ),
    name: 'Pelora',
    icon: `data:image/svg+xml,${encodeURIComponent(ICON)}`,
    rdns: 'app.pelora.wallet',
  });
  const detail = Object.freeze({ info, provider });
  const announce = () => window.dispatchEvent(new CustomEvent('eip6963:announceProvider', { detail }));
  window.addEventListener('eip6963:requestProvider', announce);
  announce();
}
