import { expect, test } from 'vitest';
import { addressOf, matchSuggestions } from './suggestions';

test('a typed text is converted to a URL', () => {
  const typed = ['shop.io', ' shop.io /cart ', 'http://shop.io', 'HTTPS://SHOP.IO', 'httpbin.org', 'word', '  ', ''];
  expect(typed.map(addressOf)).toEqual([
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
  const [orchard, play, recent] = [
    site('Orchard', 'https://orchard.io'),
    site('Play', 'https://dice.io/(a'),
    site('Recent', 'https://r.io'),
  ];
  const lists = { suggestions: [orchard, play], recents: [recent] };
  const match = (text: string, copied = '') => matchSuggestions(text, lists, { title: 'Clipboard link', text: copied });
  expect([match(''), match('or'), match('ORCH'), match('e.io/(')]).toEqual([[recent], [], [orchard], [play]]);
  expect(match('', 'https://copied.io')).toEqual([site('Clipboard link', 'https://copied.io'), recent]);
  expect(match('', 'no address')).toEqual([recent]);
});
