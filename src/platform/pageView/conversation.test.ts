import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { type Carrier, createConversation } from './conversation';

const SHOP = 'https://shop.io';
const said: unknown[] = [];
const told: unknown[] = [];
let url = '';
const stop = vi.fn();
const carrier: Carrier = {
  send: (message, origin, load) => void said.push({ type: message.type, origin, load }),
  emit: (name, payload) => void told.push([name, payload]),
  introduce: () => ({ address: 'T1', devMode: false, tronNode: 'https://node.io' }),
  place: () => ({ url, canGoBack: false, canGoForward: false }),
  arrive: (next) => {
    url = next;
  },
  leave() {},
  go() {},
  walk() {},
  fail() {},
  stop,
};

const missing = () => {
  throw new Error('Missing');
};
let page: ReturnType<typeof createConversation>;
const hear = (message: object, sender = SHOP) =>
  page.receive(JSON.stringify({ load: '1', isStep: false, ...message }), sender);
const names = () => told.splice(0).map((event) => (event as [string])[0]);

beforeEach(() => {
  page = createConversation(carrier);
  hear({ type: 'hello', url: `${SHOP}/cart` });
  said.length = told.length = 0;
});

test.for([
  ['no JSON', 'hello', SHOP],
  ['an object', { load: '1', type: 'sign', id: 1 }, SHOP],
  ['no message', '"hello"', SHOP],
  ['null', 'null', SHOP],
  ['a load that is code', '{"load":"1);alert(1","type":"hello","url":"https://shop.io/","isStep":false}', SHOP],
  ['another load', '{"load":"2","type":"sign","id":1}', SHOP],
  ['a frame of another site', '{"load":"1","type":"sign","id":1}', 'https://ads.io'],
  ['a frame without an origin', '{"load":"1","type":"sign","id":1}', 'null'],
  ['a file', '{"load":"1","type":"hello","url":"file:///a","isStep":false}', 'file:///a'],
  ['more than a page could want signed', `{"load":"1","type":"sign","id":1,"data":"${'0'.repeat(2e6)}"}`, SHOP],
  ['an address in a list', '{"load":"1","type":"open","url":["https://shop.io/"]}', SHOP],
  ['pictures in lists', '{"load":"1","type":"about","title":"","description":"","images":[["a"]],"favicons":[]}', SHOP],
  ['a type in lists', `{"load":"1","type":${'['.repeat(5000)}${']'.repeat(5000)}}`, SHOP],
  ['what no phone can write', `{"load":"1","type":"sign","id":1,"data":${'['.repeat(5000)}${']'.repeat(5000)}}`, SHOP],
] as const)('an invalid message from a page is ignored: %s', ([, text, sender]) => {
  page.receive(text, sender);
  expect(said).toEqual([]);
  expect(told).toEqual([]);
});

test("an error while a message is handled is logged and doesn't end the app", () => {
  const failed = vi.fn();
  vi.stubGlobal('onHandledFailure', failed);
  onTestFinished(() => void vi.unstubAllGlobals());
  const broken = createConversation({ ...carrier, arrive: () => missing() });
  broken.receive(JSON.stringify({ load: '1', type: 'hello', url: SHOP, isStep: false }), SHOP);
  expect(failed).toHaveBeenCalledWith('pe_browser_message_error', expect.any(Error));
});

test('a page can only report URLs of its own site, and can only open web pages', () => {
  hear({ type: 'moved', url: 'https://bank.io/login' });
  expect(url).toBe(`${SHOP}/`);
  hear({ type: 'moved', url: `${SHOP}/pay` });
  expect(url).toBe(`${SHOP}/pay`);
  // If the wallet showed these URLs as reported, they would look like pages of the bank.
  hear({ type: 'moved', url: `${SHOP}/              https://bank.io` });
  expect(url).toBe(`${SHOP}/${'%20'.repeat(14)}https://bank.io`);
  hear({ type: 'moved', url: 'https://bank.io:login@shop.io/pay?a#b' });
  expect(url).toBe(`${SHOP}/pay?a#b`);
  names();
  for (const other of ['javascript:alert(1)', 'data:text/html,a', 'blob:https://a.io/1', 'tel:1', 'intent://a', '/a']) {
    hear({ type: 'open', url: other });
  }
  expect(names()).toEqual([]);
  hear({ type: 'open', url: 'https://bank.io/' });
  expect(names()).toEqual(['onOpenNewTab']);
});

test('an answer is sent only to the page load that sent the request', () => {
  hear({ type: 'sign', id: 7, data: '00' });
  const { message } = (told[0] as [string, { message: string }])[1];
  const { eventId } = JSON.parse(message);
  page.answer(eventId, '"signed"');
  expect(said.splice(0)).toEqual([{ type: 'answer', origin: SHOP, load: '1' }]);

  hear({ type: 'hello', load: '2', url: SHOP });
  said.length = 0;
  page.answer(eventId, '"signed"');
  page.end();
  page.answer('2/1', '"signed"');
  expect(said).toEqual([]);
});

test("a page's title and its list of pictures are shortened", () => {
  const images = [...Array(99).fill('https://a.io/1.png'), 'javascript:1', `https://a.io/${'a'.repeat(3000)}`];
  hear({ type: 'about', title: 'a'.repeat(1e5), description: '', images: images.reverse(), favicons: [] });
  const about = (told[0] as [string, { title: string; images: string[] }])[1];
  expect(about).toMatchObject({ title: 'a'.repeat(300), url: `${SHOP}/cart` });
  expect(about.images).toEqual(Array(10).fill('https://a.io/1.png'));
});

test('a page that sends too many messages is stopped', () => {
  for (let count = 0; count < 2000; count++) hear({ type: 'console', value: '' });
  expect(stop).toHaveBeenCalled();
});
