/** The frame of other sites. It speaks to the wallet as a page does; the site within it can't. */
import { say } from '../../../corvane-browser/page/wire';

const url = document.body.dataset.url as string;
const { host } = new URL(url);
const fail = (message: string) => say({ type: 'failed', message });

say({ type: 'hello', url: location.href, isStep: false });
say({ type: 'about', title: host, description: '', images: [], favicons: [] });

document.addEventListener('securitypolicyviolation', ({ blockedURI }) => {
  fail(`${host} leads to ${blockedURI}. Enter that address to go there.`);
});

// A frame doesn't tell that nothing came.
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
      // Where on the site it has led since, only the site knows.
      const site = `/?url=${encodeURIComponent(new URL(url).origin)}`;
      if (pages > 1) say({ type: 'moved', url: new URL(site, location.href).href, isStep: true });
    });
  },
  () => fail('Nothing answers at this address.'),
);
