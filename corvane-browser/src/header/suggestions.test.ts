/*
 * Pins down how a typed text becomes a URL and which sites are suggested for it, using plain data
 * without rendering.
 */
import { expect, test } from 'vitest';
import { matchSuggestions, urlOf } from './suggestions';

test('a typed text is converted to a URL', () => {
  // Whitespace inside the text is removed too, and the scheme is recognised in capitals.
  // "httpbin.org" begins with "http" but has no colon after it, so it still gets a scheme.
  const typed = ['shop.io', ' shop.io /cart ', 'http://shop.io', 'HTTPS://SHOP.IO', 'httpbin.org', 'word', '  ', ''];
  expect(typed.map(urlOf)).toEqual([
    'https://shop.io',
    'https://shop.io/cart',
    'http://shop.io',
    'HTTPS://SHOP.IO',
    'https://httpbin.org',
    'https://word',
    'https://',
    null,
  ]);
});

test('suggestions appear from three characters on, and a copied link always comes first', () => {
  const site = (title: string, url: string) => ({ title, url });
  const orchard = site('Orchard', 'https://orchard.io');
  // The unclosed parenthesis would be an invalid regular expression, so this site shows that texts
  // are searched literally.
  const play = site('Play', 'https://dice.io/(a');
  const recent = site('Recent', 'https://r.io');
  const lists = { suggestions: [orchard, play], recents: [recent] };
  const match = (text: string, copied = '') => matchSuggestions(text, lists, { title: 'Clipboard link', text: copied });
  expect(match('')).toEqual([recent]);
  expect(match('or')).toEqual([]);
  expect(match('ORCH')).toEqual([orchard]);
  expect(match('e.io/(')).toEqual([play]);
  expect(match('', 'https://copied.io')).toEqual([site('Clipboard link', 'https://copied.io'), recent]);
  expect(match('', 'no URL')).toEqual([recent]);
});
