/** Converts an article's text to HTML: URLs become links, and URLs of videos become video players. */
import { VIDEO_PLAYER } from '@/config/links';
import { urlify } from '@/utils/texts';

/** Matches whole tags as well as URLs, so that a URL in a tag's attribute isn't turned into a link. */
const MARKUP_OR_ADDRESS = /<\/?[a-zA-Z][^>]*>|(?:https?:\/\/|www\.)[^\s^)<"]+/g;
const VIDEO = /(?:youtu.be\/|v\/|u\/\w\/|embed\/|watch\?v=|&v=)([^#&? ]+)/;
const VIDEO_ID_LENGTH = 11;

function playerOf(address: string) {
  const id = VIDEO.exec(address)?.[1];
  return id?.length === VIDEO_ID_LENGTH ? VIDEO_PLAYER + encodeURIComponent(id) : undefined;
}

export function parseMessage(message: unknown): string | null {
  if (typeof message !== 'string') return null;
  const html = message.replace(MARKUP_OR_ADDRESS, (found) => {
    if (found.startsWith('<')) return found;
    const player = playerOf(found);
    return player ? `</span><div><youtube src="${player}" /></div><span>` : (urlify(found) ?? found);
  });
  return `<span>${html}</span>`;
}
