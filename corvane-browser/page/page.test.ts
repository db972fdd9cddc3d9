/** Runs the wallet's scripts in pages with typical code, connected over a phone's bridge. */
import { createContext, Script } from 'node:vm';
import { Window } from 'happy-dom';
import { expect, test, vi } from 'vitest';
import pageScript from '../../scripts/pageScript.cjs';

pageScript.writePageScript();
/**
 * A static import would be evaluated before the first statement of this module, so this one is
 * dynamic and loads only after `writePageScript` has returned.
 */
const { frameScript } = await import('@/platform/pageView/pageScript');

const ACCOUNT = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';
const TRON_ACCOUNT = 'TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdH';
const NODE = 'https://tron.example/node';

interface Question {
  id: number;
  load: string;
  method: string;
}

/** `before` is code that the page runs before the phone starts the wallet's scripts. */
function openPage(address: string, before = '') {
  const window = new Window({
    url: 'https://shop.io/',
    settings: { enableJavaScriptEvaluation: true, suppressInsecureJavaScriptEnvironmentWarning: true },
  });
  const reload = vi.fn();
  // The mock keeps a reload from doing anything and counts the calls, which the tests of account
  // changes compare with the number they expect.
  Object.defineProperty(window.location, 'reload', { value: reload });
  // Runs the code as a classic script in the window's global scope, so top-level `var`, `let` and
  // `const` collide with the wallet's properties as in a real page. Returns the value of the last
  // expression.
  const run = (code: string) => new Script(code).runInContext(window as never);
  /** Requests that have no answer yet. */
  const open: Question[] = [];
  const dialogs: string[] = [];
  const said: object[] = [];
  let tell = (_message: object) => {};
  const bridge = {
    postMessage(text: string) {
      // A message of digits alone starts the connection: the number completes the name of the
      // global function through which the page hears the wallet. The inner `JSON.stringify` makes
      // the message text, and the outer one turns that text into a string literal for the
      // generated code.
      if (/^\d+$/.test(text)) {
        tell = (message) => run(`pelora${text}(${JSON.stringify(JSON.stringify(message))})`);
        // The microtask delivers the key only after the current synchronous code has finished. A
        // test that reads `said` must therefore await something first.
        return queueMicrotask(() => tell({ type: 'key', key: 'key' }));
      }
      // Later messages start with the key from above, so `key{"type":"bye"}` becomes
      // `{"type":"bye"}`. A different key in the reply needs the same change here.
      const message = JSON.parse(text.slice('key'.length));
      said.push(message);
      if (message.type === 'call' || message.type === 'sign') open.push(message);
    },
  };
  // Returns undefined, so a dialog that was shown differs from a blocked `confirm`, which returns
  // false, and a blocked `prompt`, which returns null.
  const show = (text: string) => void dialogs.push(text);
  // Must come before the wallet's script, because `tameDialogs` binds the three functions it finds
  // when it starts.
  Object.assign(window, { ReactNativeWebView: bridge, alert: show, confirm: show, prompt: show });
  run(before);
  const introduction = JSON.stringify({ address, devMode: false, tronNode: NODE });
  // The braces keep `INTRODUCTION` local to this block. Without them, the constant would stay
  // visible to all code that the test runs later in the same window.
  run(`{const INTRODUCTION=${introduction};${pageScript.readPageScript()}}`);
  return {
    run,
    open,
    dialogs,
    said,
    reload,
    tell: (message: object) => tell(message),
    // Answers the oldest open request and removes it, so `open.length` is the number of requests
    // still waiting.
    answer: (reply: unknown) => tell({ type: 'answer', id: open.shift()?.id, reply }),
  };
}

// The second string runs before the wallet's script, the first one after it. A global `let` or
// `const` throws a SyntaxError if the window has a non-configurable property of the same name,
// which is why `offer` defines configurable ones.
test.for([
  ['const { ethereum, tron, tronLink } = window; let { tronWeb } = window; ethereum && tronWeb.ready', ''],
  ['let ethereum; const tronWeb = 5; window.ethereum.isConnected()', ''],
  ['var tronWeb = window.tronWeb; var ethereum = window.ethereum; ethereum && tronWeb.ready', ''],
  ['window.tronWeb = { ready: "own" }; tronWeb.ready', ''],
  // Some phones start the wallet's scripts after those of the page.
  ['tronWeb.ready && ethereum.isConnected()', 'var tronWeb, ethereum'],
  ['window.tronWeb.ready', 'let tronWeb = window.tronWeb'],
] as const)('the wallet\'s script doesn\'t break a page with the code "%s"', ([code, before]) => {
  expect(openPage(TRON_ACCOUNT, before).run(code)).toBeTruthy();
});

test("a page that a phone takes from its memory reports its title again, because the wallet has the next page's", async () => {
  const { run, said } = openPage(TRON_ACCOUNT);
  await null;
  // Drops the messages from the start of the page, because the comparison below also checks the
  // length of the list.
  said.length = 0;
  run('document.title = "Shop"; dispatchEvent(Object.assign(new Event("pageshow"), { persisted: true }))');
  await null;
  expect(said).toMatchObject([{ type: 'hello' }, { type: 'about', title: 'Shop' }]);
});

test("TRON pages find the wallet's objects and the URL of the TRON node", async () => {
  const { run } = openPage(TRON_ACCOUNT);
  expect(run('tronWeb.fullNode.host')).toBe(NODE);
  for (const name of ['tron', 'tronWeb', 'tronLink']) {
    expect(await run(`${name}.request({ method: 'tron_requestAccounts' })`), name).toMatchObject({ code: 200 });
  }
  expect(run('tronLink.ready')).toBe(true);
  expect(run('tronLink.tronWeb.defaultAddress.base58')).toBe(TRON_ACCOUNT);
});

test('older Ethereum pages can use the methods from before EIP-1193', async () => {
  const { run, tell } = openPage(ACCOUNT);
  expect(run('ethereum.chainId')).toBe('0x1');
  expect(run('ethereum.selectedAddress')).toBe(ACCOUNT);
  expect(await run('ethereum.enable()')).toEqual([ACCOUNT]);
  const answered = { id: 7, jsonrpc: '2.0', result: [ACCOUNT] };
  const payload = "{ id: 7, jsonrpc: '2.0', method: 'eth_accounts', params: [] }";
  // Collects all arguments of the callback. Success gives `[null, response]`, but a failed single
  // call gives `[error]` alone, because the rejection goes straight to the callback.
  const heardBy = (call: string) => run(`new Promise((resolve) => ${call}((...heard) => resolve(heard)))`);
  expect(await run("ethereum.send('eth_requestAccounts')")).toMatchObject({ result: [ACCOUNT] });
  expect(await run(`ethereum.send(${payload})`)).toEqual(answered);
  for (const name of ['send', 'sendAsync']) {
    expect(await heardBy(`((callback) => ethereum.${name}(${payload}, callback))`), name).toEqual([null, answered]);
  }
  const wrong = "{ method: 'wallet_switchEthereumChain', params: [{ chainId: '0x38' }] }";
  expect(await heardBy(`((callback) => ethereum.sendAsync(${wrong}, callback))`)).toMatchObject([{ code: 4902 }]);
  // `null` and `{}` name no method, so each gets -32602, and `0x38` is 56 rather than chain 1, so
  // that call gets 4902. The batch itself still succeeds, with its responses in the order of the
  // calls.
  const list = `[${payload}, null, {}, ${wrong}, ${payload}]`;
  const failure = (code: number) => ({ jsonrpc: '2.0', error: { code, message: expect.any(String) } });
  const inTurn = [answered, failure(-32602), failure(-32602), failure(4902), answered];
  expect(await run(`ethereum.send(${list})`)).toMatchObject(inTurn);
  for (const name of ['send', 'sendAsync']) {
    expect(await heardBy(`((callback) => ethereum.${name}(${list}, callback))`), name).toMatchObject([null, inTurn]);
  }
  run(`var heard = []; const note = (name) => ([account]) => heard.push(name + account);
    const gone = note('gone');
    ethereum.on('accountsChanged', note('on ')).once('accountsChanged', note('once ')).on('accountsChanged', gone);
    ethereum.off('accountsChanged', gone)`);
  // `emit` deletes a `once` listener before its timer fires. So that listener hears only `0xa`,
  // even though `0xb` follows without a pause.
  for (const address of ['0xa', '0xb']) tell(welcome(address));
  await vi.waitFor(() => expect(run('heard')).toEqual(['on 0xa', 'once 0xa', 'on 0xb']));
  run('ethereum.removeAllListeners()');
  tell(welcome('0xc'));
  // An event that must not arrive can't be awaited, so this gives the timers of `emit` time to
  // fire before the count is checked.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(run('heard')).toHaveLength(3);
});

const welcome = (address: string) => ({ type: 'welcome', address, devMode: false, tronNode: NODE });

test.for([
  ["ethereum.request({ method: 'eth_requestAccounts' })", TRON_ACCOUNT, ACCOUNT],
  ["tron.request({ method: 'eth_requestAccounts' })", ACCOUNT, TRON_ACCOUNT],
] as const)('%s waits until the user has chosen an account of that chain', async ([ask, before, chosen]) => {
  const { run, open, answer, tell } = openPage(before);
  // Some pages ask for an account twice at the same time.
  const asked = [run(ask), run(ask)];
  await vi.waitFor(() => expect(open).toHaveLength(1));
  // The provider takes its account from this message, not from the result of the request. Without
  // it, the third request below would ask the user again.
  tell(welcome(chosen));
  answer({ result: [chosen], error: null });
  expect(await Promise.all(asked)).toEqual([[chosen], [chosen]]);
  expect(await run(ask)).toEqual([chosen]);
  expect(open).toHaveLength(0);

  // An account of the other chain counts as none, so the next request has to ask again. This also
  // shows that the finished choice isn't reused.
  tell(welcome(before));
  const refused = run(ask);
  await vi.waitFor(() => expect(open).toHaveLength(1));
  answer({ error: { message: 'Cancel action' } });
  await expect(refused).rejects.toMatchObject({ code: 4001 });
});

test.for([
  [{ error: { message: 'Cancel action' } }, 4001],
  [{ error: { code: -32002, message: 'The wallet is asking already.' } }, 4000],
] as const)('if the wallet replies %o, `tron_requestAccounts` resolves with the code %s', async ([reply, code]) => {
  const { run, open, answer } = openPage(ACCOUNT);
  const asked = run("tronLink.request({ method: 'tron_requestAccounts' })");
  await vi.waitFor(() => expect(open).toHaveLength(1));
  answer(reply);
  expect(await asked).toMatchObject({ code });
});

const OTHER_TRON_ACCOUNT = 'TRnEUa5YLeHxqP7nB6pHpTQrmKTbAibEnJ';

// The last column is the expected number of reloads. An Ethereum address clears the current TRON
// account but not the last one, so the next TRON address is still compared with it. In the final
// case, the delay of 20 milliseconds lets the Ethereum address arrive first; otherwise the request
// would return the old account without asking.
test.for([
  ['a page that has read the previous account is reloaded', 'tronWeb.ready', [OTHER_TRON_ACCOUNT], 1],
  [
    'a page is reloaded even if an Ethereum account was selected in between',
    'tronWeb.ready',
    [ACCOUNT, OTHER_TRON_ACCOUNT],
    1,
  ],
  ['a page is not reloaded if the same account is selected again', 'tronWeb.ready', [ACCOUNT, TRON_ACCOUNT], 0],
  ['a page that has never read the account is not reloaded', '0', [OTHER_TRON_ACCOUNT], 0],
  [
    'a page that listens to changes is not reloaded',
    "tronWeb.ready; tron.on('accountsChanged', () => {})",
    [OTHER_TRON_ACCOUNT],
    0,
  ],
  [
    'a page that is waiting for an account is not reloaded',
    "tronWeb.ready; setTimeout(() => tron.request({ method: 'eth_requestAccounts' }), 20)",
    [ACCOUNT, 'asked', OTHER_TRON_ACCOUNT],
    0,
  ],
] as const)('after a change of the TRON account, %s', async ([, code, accounts, times]) => {
  const { run, open, tell, reload } = openPage(TRON_ACCOUNT);
  run(code);
  for (const account of accounts) {
    // Waits until the request is open, because only a pending choice prevents the reload when the
    // next account arrives.
    if (account === 'asked') await vi.waitFor(() => expect(open).toHaveLength(1));
    else tell(welcome(account));
  }
  expect(reload).toHaveBeenCalledTimes(times);
});

test.for([
  [{ error: { message: 'Cancel action' } }, 4001],
  [{ result: null, error: 'insufficient funds' }, -32003],
  [{ error: { code: -32602, message: 'invalid tx data' } }, -32602],
] as const)("the wallet's reply %o rejects the page's request with code %s", async ([reply, code]) => {
  const { run, open, answer } = openPage(ACCOUNT);
  // `from` must match the chosen account. Otherwise the provider refuses with 4100 and the wallet
  // never receives the request.
  const asked = run(`ethereum.request({ method: 'eth_sendTransaction', params: [{ from: '${ACCOUNT}' }] })`);
  await vi.waitFor(() => expect(open).toHaveLength(1));
  answer(reply);
  await expect(asked).rejects.toMatchObject({ code });
});

test.for(['ethereum', 'tron', 'tronLink', 'tronWeb'])(
  '%s immediately refuses a request without a method',
  async (name) => {
    const { run, open } = openPage(ACCOUNT);
    // The empty string calls `request()` without an argument. `Object()` turns each of these
    // values into an object whose `method` is missing or no string, so nothing reaches the wallet.
    for (const asked of ['', '{}', 'null', '"eth_accounts"', '[]', '{ method: 5 }']) {
      await expect(run(`${name}.request(${asked})`), asked).rejects.toMatchObject({ code: -32602 });
    }
    expect(open).toHaveLength(0);
  },
);

test('of many simultaneous calls of a page, only 16 run at the same time', async () => {
  const { run, open, answer } = openPage(ACCOUNT);
  run('var answered = 0; for (let n = 0; n < 40; n++) ethereum.request({ method: "eth_call" }).then(() => answered++)');
  let most = 0;
  const start = Date.now();
  while (run('answered') < 40) {
    // Measured before the answer, and at most one call is answered per turn, so a missing limit
    // would show up as a number above 16.
    most = Math.max(most, open.length);
    if (open.length) answer({ result: '0x', error: null });
    await new Promise((resolve) => setTimeout(resolve));
  }
  expect(most).toBe(16);
  // 40 calls in groups of 16 take at least two pauses of 50 milliseconds.
  expect(Date.now() - start).toBeGreaterThan(90);
});

test("a page's dialogs name the site, are limited in number and don't open while the wallet is asking", () => {
  const { run, dialogs, tell } = openPage(ACCOUNT);
  tell({ type: 'asking', isAsking: true });
  expect(run("confirm('Enter your PIN')")).toBe(false);
  expect(run("prompt('Enter your PIN')")).toBeNull();
  expect(dialogs).toEqual([]);
  tell({ type: 'asking', isAsking: false });
  // The dialogs refused above didn't count, so three of these nine still open.
  run("for (let n = 0; n < 9; n++) alert('Hello')");
  expect(dialogs).toEqual(Array(3).fill('shop.io:\n\nHello'));
  // Moves the clock far beyond the quiet time of 10 seconds, which resets the count and allows a
  // fourth dialog.
  run("Date.now = () => 1e15; alert('Later')");
  expect(dialogs).toHaveLength(4);
});

test("frames use the dialogs of their page if they belong to the same site, and can't open any otherwise", () => {
  const page = { alert() {}, confirm: (text: string) => text === 'Sure?', prompt: () => 'yes' };
  // Throws when any property is read, as a browser does when a frame reads `confirm` or `prompt`
  // from a page of another origin.
  const stranger = new Proxy(page, {
    get() {
      throw new Error('This is another site');
    },
  });
  const askIn = (top: object) => {
    const frame = createContext({ top });
    const run = (code: string) => new Script(code).runInContext(frame);
    // A bare context has no `window`, so the global object takes that name before the script runs.
    run(`var window = globalThis; ${frameScript}`);
    return { confirmed: run("confirm('Sure?')"), entered: run("prompt('Sure?')") };
  };
  expect(askIn(page)).toEqual({ confirmed: true, entered: 'yes' });
  expect(askIn(stranger)).toEqual({ confirmed: false, entered: null });
});
