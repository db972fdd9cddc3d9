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
  // Video ids have eleven characters. A URL with a shorter or longer id, or with a further path, becomes a plain link.
  ...['abcdefghij', 'abcdefghijkl', 'abcdefghijk/more'].map((id) => {
    const address = `https://video.example/embed/${id}`;
    return [address, link(address)];
  }),
  // URLs in a tag's attributes stay unchanged. A URL in the text ends where a tag begins.
  [
    '<img src="https://a.example/b.png"> <b>https://a.example</b>',
    `<img src="https://a.example/b.png"> <b>${link('https://a.example')}</b>`,
  ],
])('URLs in a message become links or videos: %s', (message, html) =>
  expect(parseMessage(message)).toBe(`<span>${html}</span>`),
);

test('a message that is not a string becomes null', () => expect(parseMessage(undefined)).toBeNull());
