/** Reads the title, description and pictures of a page from its HTML. */
import { requestText } from '@wallet-sdk/http';

interface LinkPreview {
  /** The URL after all redirects. */
  url: string;
  title: string;
  description: string;
  images: string[];
  favicons: string[];
}

/** Fetches a page and reads its preview. Throws if the page can't be loaded. */
export async function fetchLinkPreview(requestedUrl: string): Promise<LinkPreview> {
  const { response, text } = await requestText(requestedUrl, { headers: { accept: 'text/html' } });
  if (!response.ok) throw new Error(`The page answered ${response.status}`);
  const { DomUtils, parseDocument } = await import('htmlparser2');
  const page = parseDocument(text);
  const url = response.url || requestedUrl;

  const elements = (name: string) => DomUtils.getElementsByTagName(name, page);
  const metas = elements('meta').map(({ attribs }) => attribs);
  const meta = (name: string) =>
    metas.flatMap(({ property, name: own, content }) => ((property ?? own) === name && content ? content : []));
  /** Converts the links to complete URLs. Leaves out malformed links, so that the rest of the preview can be used. */
  const whole = (links: (string | undefined)[]) =>
    links.flatMap((link) => {
      try {
        return link ? new URL(link, url).href : [];
      } catch {
        return [];
      }
    });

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
