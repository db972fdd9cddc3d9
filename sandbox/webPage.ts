/**
 * Builds the plain HTML pages of the sandbox: block explorers, the checkout for card payments, and a placeholder for
 * sites outside the wallet.
 */
import { Reply, type SandboxRequest } from './types.ts';

const STYLE = `
  :root { color-scheme: light dark; font: 15px/1.5 system-ui, sans-serif }
  body { margin: 0 auto; max-width: 42rem; padding: 1.5rem }
  dt { opacity: .65; margin-top: 1rem } dd { margin: 0; overflow-wrap: anywhere }
  button { font: inherit; padding: .6rem 1.2rem; margin: 1.5rem .5rem 0 0 }`;

export const escaped = (text: string) => text.replace(/[&<>"']/g, (letter) => `&#${letter.charCodeAt(0)};`);

/** Wraps a title and its content in a page. Both are inserted as HTML, so text from outside must be escaped first. */
export const page = (title: string, content: string, status = 200) =>
  new Reply(
    status,
    `<!doctype html><meta name="viewport" content="width=device-width"><title>${title}</title><style>${STYLE}</style><h1>${title}</h1>${content}`,
    { 'content-type': 'text/html; charset=utf-8' },
  );

/** Lists facts with their names, as HTML. Facts without a value are left out. */
export const factList = (facts: Record<string, unknown>) =>
  `<dl>${Object.entries(facts)
    .filter(([, value]) => value)
    .map(([name, value]) => `<dt>${name}<dd>${escaped(String(value))}`)
    .join('')}</dl>`;

/**
 * Script for links that carry an id after "#", a part that browsers never send to a server. Redirects to the page of
 * this id below `folder`.
 */
export const followHash = (folder: string) => `<script>
  const [name] = location.hash.split('/').slice(-1);
  if (name) location.replace(location.pathname.replace(/\\/$/, '') + '/${folder}/' + encodeURIComponent(name));
</script>`;

/** Placeholder for every site outside the wallet that the wallet links to, such as the help center. */
export const showPlaceholder = ({ params }: SandboxRequest) =>
  page(
    'A site outside the wallet',
    `<p>Here opens: <strong>${escaped((params.site ?? '').replaceAll('-', ' '))}</strong>.
<p>The sandbox has one page for all sites. The wallet's settings name the real ones.`,
  );
