import { expect, test } from 'vitest';
import { VIDEO_PLAYER } from '@/config/links';
import { parseMessage } from './parseMessage';

const link = (address: string, href = address) => `<a href="${href}" target="_blank">${address}</a>`;
const video = (id: string) => `</span><div><youtube src="${VIDEO_PLAYER}${id}" /></div><span>`;

test.each([
  ['no address', 'no address'],
  ['(see www.pelora.example/a) now', `(see ${link('www.pelora.example/a', 'http://www.pelora.example/a')}) now`],
  ['before https://video.example/watch?v=abcdefghijk after', `before ${video('abcdefghijk')} after`],
  ['www.video.example/embed/abcdefghijk#t', video('abcdefghijk')],
  // Ids of ten and twelve characters, and one with a further path, are none.
  ...['abcdefghij', 'abcdefghijkl', 'abcdefghijk/more'].map((id) => {
    const address = `https://video.example/embed/${id}`;
    return [address, link(address)];
  }),
  // Addresses in markup belong to it, and an address ends where markup begins.
  [
    '<img src="https://a.example/b.png"> <b>https://a.example</b>',
    `<img src="https://a.example/b.png"> <b>${link('https://a.example')}</b>`,
  ],
])('%s', (message, html) => expect(parseMessage(message)).toBe(`<span>${html}</span>`));

test('only texts are messages', () => expect(parseMessage(undefined)).toBeNull());
