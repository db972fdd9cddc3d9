/**
 * A page that shows a site from outside the sandbox in a frame, without access to the wallet. The wallet can't see
 * where a frame navigates. So the frame may load only the site whose URL the wallet shows. When the frame tries to
 * leave that site, the page reports this to the wallet, and the frame doesn't follow.
 */
import { Reply, type SandboxRequest } from '../types.ts';
import { escaped } from '../webPage.ts';

/** Returns the site's origins with and without "www.", because many sites redirect from one to the other. */
function ownHosts({ host }: URL) {
  const bare = host.replace(/^www\./, '');
  return [bare, `www.${bare}`].flatMap((name) => [`http://${name}`, `https://${name}`]).join(' ');
}

export function showOtherSite({ query }: SandboxRequest): Reply {
  const url = query.get('url') ?? '';
  const site = URL.canParse(url) && new URL(url);
  if (!site || !/^https?:$/.test(site.protocol)) return new Reply(400, 'No page of the web');
  const html = `<!doctype html><meta name="viewport" content="width=device-width"><title>${escaped(site.host)}</title>
<style>html,body,iframe{margin:0;border:0;width:100%;height:100%;display:block;overflow:hidden}</style>
<body data-url="${escaped(site.href)}"><script src="/app.js"></script>`;
  return new Reply(200, html, {
    'content-type': 'text/html; charset=utf-8',
    'content-security-policy': `frame-src ${ownHosts(site)}`,
  });
}
