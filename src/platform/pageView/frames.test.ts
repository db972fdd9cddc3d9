/*
 * Checks the mapping from a site's URL to the iframe's URL and back, which depends on the host
 * including its port.
 */
import { expect, test, vi } from 'vitest';
import { iframeUrl, pageUrl } from './frames';

// Differs from the wrapper page's parent domain `localhost:8620`, so the last case below tests the
// comparison with `location.host`.
vi.stubGlobal('location', { host: '127.0.0.1:8620' });
const FRAME = 'http://frame.localhost:8620/?url=';

test.for([
  ['http://shop.localhost:8620/a?b#c', 'http://shop.localhost:8620/a?b#c'],
  ['https://shop.io/a?b=c&d#e', `${FRAME}https%3A%2F%2Fshop.io%2Fa%3Fb%3Dc%26d%23e`],
  ['http://shop.localhost:8621/', `${FRAME}http%3A%2F%2Fshop.localhost%3A8621%2F`],
  ['http://fakelocalhost:8620/', `${FRAME}http%3A%2F%2Ffakelocalhost%3A8620%2F`],
  // URLs on the wallet's own host are never loaded in an iframe: their host is replaced.
  ['http://localhost:8620/node/btc/tx/1', 'http://pages.localhost:8620/node/btc/tx/1'],
  ['http://127.0.0.1:8620/', 'http://pages.localhost:8620/'],
] as const)('for the page %s, the iframe loads %s', ([address, framed]) => {
  expect(iframeUrl(address)).toBe(framed);
});

test("the URL of the shown page can be read from the iframe's URL", () => {
  expect(pageUrl(iframeUrl('https://shop.io/a?b=c&d#e'))).toBe('https://shop.io/a?b=c&d#e');
  // Parsing turns each space into `%20`, so the text after the spaces can't pass for a host of its
  // own.
  expect(pageUrl(`${FRAME}https://shop.io/   bank.io`)).toBe('https://shop.io/%20%20%20bank.io');
  // `originOf` returns null for `javascript:`, so the iframe's URL is returned unchanged.
  expect(pageUrl(`${FRAME}javascript:alert(1)`)).toBe(`${FRAME}javascript:alert(1)`);
  expect(pageUrl('http://shop.localhost:8620/?url=https://bank.io')).toBe(
    'http://shop.localhost:8620/?url=https://bank.io',
  );
});
