/**
 * Script of the page that shows other web sites in a frame. The page sends the wallet the same messages as any page in
 * the wallet's browser. The site in the frame can't send any.
 */
import { say } from '../../../corvane-browser/page/wire';

const url = document.body.dataset.url as string;
const { host } = new URL(url);
const fail = (message: string) => say({ type: 'failed', message });

say({ type: 'hello', url: location.href, isStep: false });
say({ type: 'about', title: host, description: '', images: [], favicons: [] });

document.addEventListener('securitypolicyviolation', ({ blockedURI }) => {
  fail(`${host} leads to ${blockedURI}. Enter that address to go there.`);
});

// Checks first whether the site can be reached, because a frame reports no error if it can't.
fetch(url, { method: 'HEAD', mode: 'no-cors', credentials: 'omit' }).then(
  () => {
    const frame = document.createElement('iframe');
    frame.src = url;
    frame.title = host;
    frame.setAttribute('sandbox', 'allow-scripts allow-forms allow-same-origin');
    document.body.append(frame);
    let pages = 0;
    frame.addEventListener('load', () => {
      pages += 1;
      // This page can't see the new URL in the frame, so it reports only the site's origin.
      const site = `/?url=${encodeURIComponent(new URL(url).origin)}`;
      if (pages > 1) say({ type: 'moved', url: new URL(site, location.href).href, isStep: true });
    });
  },
  () => fail('Nothing answers at this address.'),
);
