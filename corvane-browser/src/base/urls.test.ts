/*
 * Pins down which texts count as web pages, which pages a site list catches and how partner codes
 * end up in a URL. The first two tests mostly filter lists and compare what survives, so one wrong
 * verdict shows up as a differing array. The referral cases run row by row against one shared
 * partner list, and a row with two equal texts means that the URL must come back unchanged.
 */
import { expect, test } from 'vitest';
import { checkAndParseSiteRef, getLink, isHTTPS, isListed, isUrl, normalizeHost } from './urls';

test('only complete HTTP and HTTPS URLs count as web pages', () => {
  const pages = ['https://shop.io', 'http://127.0.0.1:80/a', '//localhost:8080/a', 'HTTPS://shop.io/a?b=c#d'];
  expect(pages.filter(isUrl)).toEqual(pages);
  const others = [
    'shop.io',
    'https://shop',
    'https://',
    'https://a b.io',
    'file:///etc/x.yz',
    'app://shop.io',
    '//x.y',
    // The parser refuses these hosts and ports.
    'https://shop.io:8o80',
    'https://shop.io:99999',
    'https://localhost:99999',
    'https://[shop.io',
    'https://shop%20.io',
    'https://1.2.3.256',
    7,
  ];
  expect(others.filter(isUrl)).toEqual([]);
  const secure = ['https://shop.io', 'HTTPS://shop.io'];
  expect([...secure, '//shop.io', 'shop https.io', 'http://shop.io/https-guide'].filter(isHTTPS)).toEqual(secure);
});

test("a URL matches a list of sites only by its whole host name, so other subdomains and similar names don't match", () => {
  const list = ['Shop.io', 'https://www.fraud.example/login?a=b', 'local.test:8080'];
  const listed = [
    'https://shop.io/cart',
    'http://WWW.SHOP.IO',
    'https://m.shop.io:444/x',
    'https://shop.io./cart',
    'https://fraud.example',
    'http://local.test:8080/',
  ];
  // Port 444 does no harm because `isListed` tries the host both with and without its port, and
  // "shop.io." matches because `normalizeHost` drops the final dot.
  expect(listed.filter((url) => isListed(list, url))).toEqual(listed);
  const others = [
    'https://scam.shop.io',
    'https://fake-shop.io',
    'https://shop.io.example',
    'http://local.test',
    'nothing',
  ];
  expect(others.filter((url) => isListed(list, url))).toEqual([]);
  expect(isListed(['fake-shop.io', 'scam.shop.io', ''], 'https://shop.io')).toBe(false);
  expect(isListed(undefined, 'https://shop.io')).toBe(false);
  // Only one prefix is removed, and it must end at a dot, so "mail" keeps its first letter.
  expect(['www.m.a.io', 'mail.a.io'].map(normalizeHost)).toEqual(['m.a.io', 'mail.a.io']);
});

/**
 * The first code is merged into the query. The other two replace the whole path, with a slash put
 * in front where it is missing.
 */
const PARTNERS = [
  { url: 'https://dice.example', ref: '?r=pelora' },
  { url: 'https://portal.example', ref: '/r/pelora' },
  { url: 'https://market.example', ref: 'pelora' },
];

// A parameter that the page already has wins over the partner's, so "r=own" stays. Parameters of a
// route such as "#/play?a=1" go back behind it, while "#top" stays last. "supermarket.example"
// gets no code because host names are compared with a dot in front.
test.for([
  ['https://dice.example', 'https://dice.example/?r=pelora'],
  ['https://app.dice.example/play?r=own&a=1', 'https://app.dice.example/play?r=own&a=1'],
  ['https://dice.example/#/play?a=1', 'https://dice.example/#/play?r=pelora&a=1'],
  ['https://dice.example/rules?page=2#top', 'https://dice.example/rules?r=pelora&page=2#top'],
  ['https://portal.example/games?a=1', 'https://portal.example/r/pelora?a=1'],
  ['https://market.example/games', 'https://market.example/pelora'],
  ['https://supermarket.example/games', 'https://supermarket.example/games'],
  ['https://dice.example.other.io', 'https://dice.example.other.io'],
  ['https://other.example/trade?pair=TRX#chart', 'https://other.example/trade?pair=TRX#chart'],
  ['no URL', 'no URL'],
] as const)('with the referral codes of partner sites, %s becomes %s', ([url, shown]) => {
  expect(checkAndParseSiteRef(url, PARTNERS)).toBe(shown);
});

test('URLs that differ only in scheme, query and fragment count as the same link', () => {
  // Both sides become "a.io/b": the cut starts at the question mark and takes the fragment with
  // it.
  expect(getLink('https://a.io/b?c=1#d')).toBe(getLink('http://a.io/b'));
});
