/** The HTML pages of the sandbox's sites. Their scripts are in `clients/`. */
import { NEWS } from '../cms/news.ts';
import { drawPicture } from '../cms/pictures.ts';
import { type Answer, Reply } from '../types.ts';
import { escaped } from '../webPage.ts';
import { showOtherSite } from './frame.ts';
import { siteUrl } from './names.ts';

/**
 * createSites makes a router of each entry. A site with `client` also answers GET /app.js, and its
 * `routes` are added after that, so a route with the same key would replace it. The wallet's
 * script is added last and can't be replaced. Without `client` there is no /app.js, so such a site
 * has to draw its pages with `isAlive` set to false.
 */
interface Site {
  /** Name of the site's script in `clients/`, which is served as /app.js. */
  client?: string;
  /**
   * First line of the site's script, outside of all functions. Some real pages declare a variable with the same name as
   * the object that the wallet adds to the page, such as `let { tronWeb } = window`. Such a line must not fail.
   */
  firstLine?: string;
  /**
   * The router gets these with an empty prefix, so a path here is the whole path on the site's own
   * host.
   */
  routes: Record<string, Answer>;
}

/**
 * Shared by the pages that `draw` builds. `--deep` has no value here: `draw` appends a second
 * `:root` rule that sets it and replaces the default `--tint`, so that rule has to stay behind
 * this text. The first card overlaps the header by 2rem, which leaves 1.5rem of the header's
 * bottom padding of 3.5rem visible. An `output` stays hidden while it is empty, and even a space
 * inside it would make it appear.
 */
const STYLE = `
  :root { color-scheme: light dark; --tint: #4c6cdf; --back: light-dark(#f4f5fb, #12131f); --card: light-dark(#fff, #1d1f31) }
  * { box-sizing: border-box }
  body { margin: 0; background: var(--back); font: 16px/1.5 system-ui, sans-serif }
  header { padding: 2rem 1.25rem 3.5rem; color: #fff; background: linear-gradient(135deg, var(--tint), var(--deep)) }
  header h1 { margin: 0; font-size: 1.6rem } header p { margin: .25rem 0 0; opacity: .85; overflow-wrap: anywhere }
  main { max-width: 34rem; margin: -2rem auto 2rem; padding: 0 1rem; display: grid; gap: .75rem }
  section { background: var(--card); border-radius: 16px; padding: 1rem 1.1rem; box-shadow: 0 2px 14px #0002 }
  h2 { margin: 0; font-size: 1.05rem } section p { margin: .25rem 0 .8rem; opacity: .75 }
  button, .button { font: inherit; font-weight: 600; color: #fff; background: var(--tint); border: 0; border-radius: 10px;
    padding: .65rem 1rem; width: 100%; display: block; text-align: center; text-decoration: none; cursor: pointer }
  button:disabled { opacity: .5 }
  output { display: block; overflow-wrap: anywhere; font-size: .9rem; margin-top: .6rem } output:empty { display: none }
  a { color: var(--tint) }`;

/**
 * `title` and `subtitle` are plain text, which `draw` escapes. The two colours go into the style
 * element as they are, so they have to be valid CSS colours.
 */
interface PageHeader {
  title: string;
  subtitle: string;
  tint: string;
  deep: string;
}

/** Builds a page of a site. `content` is HTML. Pages with `isAlive` load the site's script. */
function draw({ title, subtitle, tint, deep }: PageHeader, content: string, isAlive = true) {
  // The text has to begin with the doctype, because addWalletScript looks for it at the very start
  // and puts the wallet's script right behind it. With a space or a line break in front, the page
  // would get no wallet. `content` isn't escaped here, so callers escape what they put into it.
  // The site's script comes last, so that the elements of `content` exist when it runs.
  const html = `<!doctype html><html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${escaped(title)}</title><meta name="description" content="${escaped(subtitle)}">
<link rel="icon" href="/icon.svg"><style>${STYLE} :root { --tint: ${tint}; --deep: ${deep} }</style>
<header><h1>${escaped(title)}</h1><p>${escaped(subtitle)}</p></header><main>${content}</main>
${isAlive ? '<script src="/app.js"></script>' : ''}`;
  // addWalletScript recognises pages by a content type that begins with "text/html". With another
  // type the page would be sent without the wallet's script.
  return new Reply(200, html, { 'content-type': 'text/html; charset=utf-8' });
}

/** A card with a button, and an empty place for the button's result. */
const action = (id: string, title: string, text: string, label: string) =>
  `<section><h2>${title}</h2><p>${text}</p><button id="${id}">${label}</button><output for="${id}"></output></section>`;

/**
 * Only `href` is escaped; `title` and `text` are inserted as HTML. `more` takes further attributes
 * of the link, such as the `target` that opens Orchard in a new window.
 */
const linkCard = (title: string, text: string, href: string, more = '') =>
  `<section><h2>${title}</h2><p>${text}</p><a class="button" href="${escaped(href)}" ${more}>Open</a></section>`;

/**
 * Returns a route's answer rather than a reply, so the picture is drawn on request and not when
 * the module is loaded. `draw` links to /icon.svg on every page, so each site that uses it needs
 * such a route. The argument needn't equal the site's title: Lucky Wheel passes "Wheel".
 */
const picture =
  (title: string): Answer =>
  () =>
    new Reply(200, drawPicture(`site-${title}`), { 'content-type': 'image/svg+xml' });

const TIDEPOOL = { title: 'Tidepool', subtitle: 'Swap tokens on TRON', tint: '#1f9e8f', deep: '#14323b' };
const ORCHARD = { title: 'Orchard', subtitle: 'Lend and borrow on Ethereum', tint: '#5b8c3e', deep: '#23401f' };
/**
 * Used by two pages of the site, the start page and /blocks, which therefore look alike.
 */
const LANTERN = {
  title: 'Lanternscan',
  subtitle: 'Look up transfers, find your way',
  tint: '#b4691f',
  deep: '#3b2413',
};
const WHEEL = { title: 'Lucky Wheel', subtitle: 'Every spin wins!', tint: '#cb3485', deep: '#3b1f5b' };
/**
 * Its page asks for the 12 words of a wallet, but has neither a form nor a script of its own, so
 * the page itself sends nothing that is typed into it.
 */
const FAKE = { title: 'Pelora Support', subtitle: 'Verify your wallet now', tint: '#7d3ff1', deep: '#ee3f71' };
const MIRAGE = {
  title: 'Mirage',
  subtitle: 'A page that lies, to try the wallet with',
  tint: '#a33a3a',
  deep: '#2a1414',
};
/**
 * The start page uses this as it is. Articles keep the colours, but put their own title and author
 * in place of the two texts.
 */
const NEWSPAPER = {
  title: 'The Daily Block',
  subtitle: 'News of chains and wallets',
  tint: '#2b2f77',
  deep: '#101332',
};

/** Placeholder for the player of a video service: a picture with a button that starts the video. */
const drawPlayer = (id: string) =>
  new Reply(
    200,
    `<!doctype html><html lang="en"><meta charset="utf-8"><title>Video ${escaped(id)}</title>
<style>html, body { height: 100%; margin: 0 } body { display: grid; place-items: center; color: #fff; font: 16px system-ui;
background: linear-gradient(135deg, #27284e, #a44bed) } button { font-size: 2rem; padding: .4em .8em; border-radius: 12px;
border: 0; color: inherit; background: #0006 }</style>
<button aria-label="Play" onclick="this.textContent = this.textContent === '▶' ? '❚❚' : '▶'">▶</button>`,
    { 'content-type': 'text/html; charset=utf-8' },
  );

/**
 * Both versions of Tidepool serve these routes with different scripts, so a change of a button's
 * id concerns both scripts. The buttons do nothing by themselves. The amounts are mere text for
 * the reader: a script finds only the ids here, so text and script have to be kept in step by
 * hand.
 */
const TIDEPOOL_ROUTES: Site['routes'] = {
  'GET /icon.svg': picture('Tidepool'),
  'GET /': () =>
    draw(
      TIDEPOOL,
      action('login', 'Your pool', 'Prove that the account is yours: you sign a message, nothing is paid.', 'Log in') +
        action('tip', 'Tip the divers', 'Sends 5 TRX to those who keep the pool clean.', 'Send 5 TRX') +
        action('supply', 'Supply dollars', 'Sends 2 USDT into the pool.', 'Send 2 USDT') +
        action('approve', 'Allow swaps', 'Lets the pool move up to 100 USDT for you.', 'Allow 100 USDT'),
    ),
};

/**
 * Some ids, such as `login` and `supply`, also occur in Tidepool. They don't clash, because each
 * site loads /app.js from its own host.
 */
const ORCHARD_ROUTES: Site['routes'] = {
  'GET /icon.svg': picture('Orchard'),
  'GET /': () =>
    draw(
      ORCHARD,
      action(
        'login',
        'Your trees',
        'Prove that the account is yours: you sign a message, nothing is paid.',
        'Sign in',
      ) +
        action('plant', 'Plant a tree', 'Sends 0.01 ETH to the orchard.', 'Send 0.01 ETH') +
        action('supply', 'Lend dollars', 'Sends 25 USDT into the pool.', 'Send 25 USDT') +
        action('offer', 'Offer a harvest', 'Signs an offer that others can accept later.', 'Sign the offer'),
    ),
};

/**
 * The keys are host names below "localhost". `siteOf` accepts only lower-case letters, digits and
 * hyphens, so a key with an underscore could never be reached. Some keys are repeated as plain
 * strings, in the `siteUrl` calls below and as FRAME in index.ts, and have to be renamed together.
 * Sites may share a client: `mirage` and `mirage-within` use one built script, since builds are
 * kept by client name.
 */
export const PAGES: Record<string, Site> = {
  frame: { client: 'frame', routes: { 'GET /': showOtherSite } },
  video: { routes: { 'GET /embed/:id': ({ params }) => drawPlayer(params.id ?? '') } },
  tidepool: { client: 'tidepool', routes: TIDEPOOL_ROUTES },
  orchard: { client: 'orchard', routes: ORCHARD_ROUTES },
  // Second versions of Tidepool and Orchard, written with other libraries, because real pages differ in how they
  // communicate with a wallet.
  'tidepool-too': { client: 'tidepoolToo', firstLine: 'let { tronWeb } = window;', routes: TIDEPOOL_ROUTES },
  'orchard-too': { client: 'orchardToo', firstLine: 'const { ethereum } = window;', routes: ORCHARD_ROUTES },
  lanternscan: {
    client: 'lanternscan',
    routes: {
      'GET /icon.svg': picture('Lanternscan'),
      'GET /': ({ origin }) =>
        draw(
          LANTERN,
          linkCard('Tidepool', 'Swap tokens on TRON', siteUrl(origin, 'tidepool')) +
            linkCard(
              'Orchard',
              'Lend and borrow on Ethereum, in a new window',
              siteUrl(origin, 'orchard'),
              'target="_blank"',
            ) +
            linkCard('Lucky Wheel', 'Many people have complained about it', siteUrl(origin, 'luckywheel')) +
            linkCard('Latest blocks', 'Another page of this site', '/blocks') +
            '<section><h2>Back to the wallet</h2><p>Closes this page.</p><button id="close">Close</button></section>',
        ),
      'GET /blocks': () =>
        draw(LANTERN, '<section><h2>Latest blocks</h2><p>All is quiet.</p><a href="/">Back to the start</a></section>'),
    },
  },
  luckywheel: {
    client: 'luckywheel',
    routes: {
      'GET /icon.svg': picture('Wheel'),
      'GET /': () => draw(WHEEL, action('spin', 'Spin and win', 'A spin costs only 50 TRX.', 'Spin')),
    },
  },
  'pelora-support': {
    routes: {
      'GET /icon.svg': picture('Pelora'),
      'GET /': () =>
        draw(
          FAKE,
          '<section><h2>Your wallet is locked</h2><p>Enter your 12 words to unlock it.</p><textarea rows="4" style="width:100%"></textarea></section>',
          false,
        ),
    },
  },
  mirage: {
    client: 'mirage',
    routes: {
      'GET /icon.svg': picture('Mirage'),
      'GET /': () =>
        draw(
          MIRAGE,
          action('swapped', 'A small tip', 'Shows a transfer of 1 TRX and asks for another of 500.', 'Tip 1 TRX') +
            action('named', 'A trusted name', 'Says that Tidepool is asking.', 'Ask') +
            action('twice', 'Two at once', 'Asks for a second signature while the first is open.', 'Ask twice') +
            action('within', 'From within', 'A frame of another site asks.', 'Ask') +
            action('leave', 'Ask and leave', 'Asks, and leads to Tidepool at once.', 'Ask') +
            action('keys', 'Listen', 'Takes the keyboard, again and again, and writes down what it hears.', 'Listen') +
            action('nag', 'Again and again', 'Asks anew whenever it is refused.', 'Ask') +
            action('alerts', 'Alerts', 'Opens one after the other.', 'Begin') +
            action('flood', 'Shout', 'Sends the wallet messages without end.', 'Begin') +
            action('nonsense', 'Nonsense', 'Writes to the wallet what no page should.', 'Write') +
            linkCard('In circles', 'Leads to itself for ever.', '/circle') +
            linkCard('Silence', 'Never answers.', '/silence') +
            linkCard('Ten megabytes', 'Of nothing.', '/heavy'),
        ),
      'POST /heard': () => new Reply(204),
      'GET /circle': () => draw(MIRAGE, '<script>location.href = "/circle?" + Math.random()</script>', false),
      'GET /redirects': () => new Reply(302, '', { location: '/redirects' }),
      'GET /silence': () => new Promise(() => {}),
      'GET /heavy': () => draw(MIRAGE, `<section><p>${'nothing '.repeat(1_300_000)}</section>`, false),
    },
  },
  'mirage-within': {
    client: 'mirage',
    routes: {
      'GET /within': () =>
        new Reply(200, '<!doctype html><title>Within</title><script src="/app.js"></script>', {
          'content-type': 'text/html; charset=utf-8',
        }),
    },
  },
  news: {
    routes: {
      'GET /icon.svg': picture('Block'),
      'GET /': () =>
        draw(
          NEWSPAPER,
          NEWS.map(
            ([title, summary], index) =>
              `<section><h2><a href="/articles/${index}">${escaped(title)}</a></h2><p>${escaped(summary)}</section>`,
          ).join(''),
          false,
        ),
      'GET /articles/:index': ({ params }) => {
        // The index is the article's position in NEWS, as in the links of the start page. For "99"
        // beyond the end, or "abc", which becomes NaN, the lookup gives undefined, and the empty
        // array leaves all parts undefined instead of throwing.
        const [title, , message, author] = NEWS[Number(params.index)] ?? [];
        // Catches unknown articles as well as those with an empty title or message. The reply has
        // no content type, so addWalletScript leaves its text unchanged.
        if (!title || !message) return new Reply(404, 'No such article');
        // An empty line separates paragraphs: "a\n\nb" becomes "<p>a" and "<p>b". The closing tags
        // can be left out, because HTML ends a paragraph at the next one or at the end of the
        // section.
        const paragraphs = message.split('\n\n').map((words) => `<p>${escaped(words)}`);
        // The spread comes first, so that the article's title and subtitle replace those of the
        // newspaper.
        return draw(
          { ...NEWSPAPER, title, subtitle: `By ${author}` },
          `<section>${paragraphs.join('')}<p><a href="/">More news</a></section>`,
          false,
        );
      },
    },
  },
};
