// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import type { Window } from 'happy-dom';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { VIDEO_PLAYER } from '@/config/links';
import { MessageHtml } from './MessageHtml';

/**
 * Combines a web address without a scheme, elements that must not be drawn, a script link, a link
 * in capital letters, a bare video address, a player from an unknown site, and an unescaped `<`.
 */
const MESSAGE = `<p>Read <b>this</b> at www.pelora.example/a
now.</p><script>alert(1)</script><style>p{}</style><iframe src="https://a.example"></iframe>
<a href="javascript:alert(2)">No way</a> <a href="HTTPS://b.example" onclick="alert(3)">That way</a>
https://video.example/watch?v=abcdefghijk the end <div><youtube src="https://c.example" /></div> <ul><li>One</li></ul> 1 < 2 &amp; 3`;

/** Gives the video's frame an empty page. By default, happy-dom loads no frames and reports an error for each. */
function allowFrames() {
  const { settings } = (window as unknown as Window).happyDOM;
  settings.enableIframePageLoading = true;
  settings.fetch.interceptor = { beforeAsyncRequest: async ({ window }) => new window.Response('') };
}

test('an article shows its texts and videos, runs no scripts, and opens only web pages', async () => {
  // Has to run before rendering, because the video's frame starts to load as soon as it is
  // mounted.
  allowFrames();
  const onOpenLink = vi.fn();
  const { page, render } = renderer();
  await render(<MessageHtml message={MESSAGE} onOpenLink={onOpenLink} />);
  const text = page.textContent?.replace(/\s+/g, ' ');
  for (const part of ['Read this at', 'now.', 'No way', 'the end', '•  One', '1 < 2 & 3']) {
    expect(text).toContain(part.replace(/\s+/g, ' '));
  }
  expect(text).not.toMatch(/alert|p\{\}/);
  expect(page.querySelector('script, style, a, [onclick]')).toBeNull();
  // The query is cut off because the component appends the player's options to the address.
  const frames = [...page.querySelectorAll('iframe')].map(({ src }) => src.split('?')[0]);
  expect(frames, 'only the video is in a frame').toEqual([`${VIDEO_PLAYER}abcdefghijk`]);

  const links = [...page.querySelectorAll<HTMLElement>('[role=link]')];
  await act(async () => links.forEach((link) => void link.click()));
  expect(onOpenLink.mock.calls.flat()).toEqual(['http://www.pelora.example/a', 'HTTPS://b.example']);
  expect(page.querySelectorAll('[data-testid=article-video]')).toHaveLength(1);
  // Unmounts the video player, whose timer would otherwise keep running.
  await render(null);
});
