/**
 * Gives pages the `tronWeb` object that they expect, with the wallet's account and signatures, and a TRON provider as
 * TIP-1193 defines it.
 */
import type { TronWeb } from 'tronweb';
import { BUSY, errorOf, ProviderError, UNSUPPORTED } from './errors';
import { call, createProvider, offer } from './provider';
import { askUser, introduction, listen } from './wire';

interface CallData {
  raw_data?: { contract?: { parameter?: { value?: { data?: string } } }[] };
}

/**
 * Result codes of `tron_requestAccounts`: `OPEN` if the page has an account, `ASKING_ALREADY` if the wallet is already
 * asking the user something. The method never rejects. If the user refuses, the result contains the error code of the
 * refusal.
 */
const OPEN = 200;
const ASKING_ALREADY = 4000;

const isTron = (address: string) => /^T\w{33}$/.test(address);

/** Creates `tronWeb` when the page first reads it. The library is large, and most pages never use it. */
function createTronWeb(): TronWeb {
  const { TronWeb, providers } = require('tronweb') as typeof import('tronweb');
  // A placeholder URL, because the wallet sends the requests to the node. `update` later sets the node's real URL, by
  // which pages recognise the network.
  const node = new providers.HttpProvider('https://node.example');
  node.request = (path: string, payload: object = {}, method = 'get') =>
    call('tron_request', [path.replace(/^\//, ''), payload, method.toLowerCase()]) as never;
  const tronWeb = new TronWeb({ fullNode: node, solidityNode: node, eventServer: node });
  const { trx, transactionBuilder } = tronWeb;
  /**
   * Names of the contract methods that the page calls, by selector (the first four bytes of the call's data). `sign`
   * adds the name to the transaction, in the field `tavrindata`. The wallet checks the name against the selector before
   * it shows the name.
   */
  const methods = new Map<string, string>();

  const trigger = transactionBuilder.triggerSmartContract.bind(transactionBuilder);
  transactionBuilder.triggerSmartContract = (address, method, ...rest) => {
    if (method) methods.set(String(tronWeb.sha3(method, false)).slice(0, 8), method);
    return trigger(address, method, ...rest);
  };

  async function request(data: unknown, version?: 2) {
    if (!tronWeb.defaultAddress.base58) throw new Error('No account of TRON is chosen in the wallet.');
    const reply = await askUser({ type: 'sign', data, version });
    const { error } = Object(reply);
    if (error) throw errorOf(error);
    return reply;
  }

  const own = { sign: trx.sign.bind(trx), signMessageV2: trx.signMessageV2.bind(trx) };
  /** Asks the wallet to sign. If the page passes a private key of its own, signs with that key instead. */
  async function sign(data: unknown, privateKey?: string | false, useTronHeader = true, multisig = false) {
    if (privateKey) return own.sign(data as never, privateKey, useTronHeader, multisig);
    if (!useTronHeader || multisig) throw new Error('The wallet does not sign this.');
    if (typeof data === 'string') return request(data);
    const selector = (data as CallData | null)?.raw_data?.contract?.[0]?.parameter?.value?.data?.slice(0, 8);
    const functionSelector = methods.get(selector ?? '');
    return request(functionSelector ? { ...Object(data), tavrindata: { functionSelector } } : data);
  }
  const refuse = async () => {
    throw new Error('The wallet does not sign this.');
  };
  Object.assign(trx, {
    sign,
    signMessage: sign,
    signTransaction: sign,
    signMessageV2: async (message: string | Uint8Array | number[], privateKey?: string | false) => {
      if (privateKey) return own.signMessageV2(message, privateKey);
      const bytes = typeof message === 'string' ? new TextEncoder().encode(message) : Uint8Array.from(message);
      return request(Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join(''), 2);
    },
    multiSign: refuse,
    signTypedData: refuse,
    _signTypedData: refuse,
  });
  return tronWeb;
}

export function offerTron() {
  let { address, tronNode } = introduction ?? { address: '', tronNode: '' };
  let tronWeb: TronWeb | undefined;

  function update() {
    if (!tronWeb) return;
    if (isTron(address)) tronWeb.setAddress(address);
    else tronWeb.defaultAddress = { hex: false, base58: false };
    if (tronNode) tronWeb.fullNode.host = tronNode;
    Object.assign(tronWeb, { ready: isTron(address) });
  }

  function getTronWeb() {
    if (!tronWeb) {
      tronWeb = Object.assign(createTronWeb(), { request: provider.request });
      update();
    }
    return tronWeb;
  }

  listen((message) => {
    if (message.type !== 'welcome') return;
    ({ address, tronNode } = message);
    update();
  });
  const provider = createProvider({
    name: 'TRON',
    chainId: '0x2b6653dc',
    accountMethod: 'tron_requestAccounts',
    owns: isTron,
    async answer({ method }) {
      if (method !== 'tron_requestAccounts')
        throw new ProviderError(UNSUPPORTED, `The method ${method} does not exist.`);
      return provider.request({ method: 'eth_requestAccounts' }).then(
        () => ({ code: OPEN, message: 'The account is open.' }),
        ({ code, message }: ProviderError) => ({ code: code === BUSY ? ASKING_ALREADY : code, message }),
      );
    },
    // Reloads the page, because it would otherwise keep building payments from the previous account.
    onReplaced: () => tronWeb && location.reload(),
  });
  Object.defineProperty(provider, 'tronWeb', { get: getTronWeb, enumerable: true });
  offer('tron', () => provider);
  offer('tronWeb', getTronWeb);
  // Exchanges look for `tronLink` before `tronWeb`.
  const link = {
    request: provider.request,
    get ready() {
      return isTron(address);
    },
    get tronWeb() {
      return getTronWeb();
    },
  };
  offer('tronLink', () => link);
}
