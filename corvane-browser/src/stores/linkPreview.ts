/** What a page says about itself: its title, description and pictures, read from its markup. */
import { requestText } from '@wallet-sdk/http';

interface LinkPreview {
  /** Where the address led in the end. */
  url: string;
  title: string;
  description: string;
  images: string[];
  favicons: string[];
}

/** Fails when the page doesn't answer. */
export async function fetchLinkPreview(address: string): Promise<LinkPreview> {
  const { response, text } = await requestText(address, { headers: { accept: 'text/html' } });
  if (!response.ok) throw new Error(`The page answered ${response.status}`);
  const { DomUtils, parseDocument } = await import('htmlparser2');
  const page = parseDocument(text);
  const url = response.url || address;

  const elements = (name: string) => DomUtils.getElementsByTagName(name, page);
  const metas = elements('meta').map(({ attribs }) => attribs);
  const meta = (name: string) =>
    metas.flatMap(({ property, name: own, content }) => ((property ?? own) === name && content ? content : []));
  const whole = (links: (string | undefined)[]) => links.flatMap((link) => (link ? new URL(link, url).href : []));

  const [title] = elements('title');
  const icons = elements('link').filter(({ attribs: { rel = '' } }) => /\bicon\b/i.test(rel));
  return {
    url,
    title: meta('og:title')[0] ?? (title ? DomUtils.textContent(title).trim() : ''),
    description: meta('og:description')[0] ?? meta('description')[0] ?? '',
    images: whole(meta('og:image')),
    favicons: whole(icons.map(({ attribs }) => attribs.href)),
  };
}
