/**
 * What the web views of both phones load, keep in their history and report. Follows the native code of
 * react-native-webview, and that of WebKit and Chromium below it. The caller provides the network and the pages.
 */
import type { System } from '../device';

/** How a site answers a request. `url` is set if the site has redirected the request. */
export interface Answer {
  type: 'page' | 'failure' | 'bad certificate' | 'download' | 'no content';
  url?: string;
}

interface Entry<Page> {
  url: string;
  /** Undefined if the phone has to load the page again. */
  page?: Page;
  /** Whether this is Android's own error page. */
  isError?: boolean;
}

interface Load {
  url: string;
  /** Index of the entry that is opened or reloaded. Undefined for a new entry. */
  index?: number;
  isReload?: boolean;
  isFromPage?: boolean;
}

interface Options<Page> {
  os: System;
  report(event: string, payload: object): void;
  request(url: string, answer: (answer: Answer) => void): void;
  /** Creates a page. The phone then runs the wallet script in it. */
  open(url: string): Page;
  /** Called when a page is left. `isKept` is true if an iPhone keeps the page in its memory. */
  leave(page: Page, isKept: boolean): void;
  /** Called when an iPhone shows a page from its memory again. */
  resume(page: Page): void;
}

const BLANK = 'about:blank';

export function createWebView<Page>({ os, report, request, open, leave, resume }: Options<Page>) {
  const isAndroid = os === 'android';
  const entries: Entry<Page>[] = [];
  let at = -1;
  let pending: Load | undefined;
  /** Whether the page's pictures and scripts are still loading. */
  let isUnfinished = false;
  let source = '';
  /** The first URL if it was stopped. Android still regards it as the web view's URL. */
  let stoppedUrl = '';

  /** The URL that the web view gives as its own: on iPhones the one that is loading, on Android only if the app wants it. */
  function ownUrl() {
    const isNamed = pending && (!isAndroid || (!pending.isFromPage && pending.index === undefined));
    return (isNamed ? pending?.url : entries[at]?.url) ?? stoppedUrl;
  }
  const state = (url = ownUrl()) => ({
    url,
    title: '',
    loading: Boolean(pending) || isUnfinished,
    canGoBack: at > 0,
    canGoForward: at < entries.length - 1,
  });
  const reportProgress = (progress: number) => report('topLoadingProgress', { ...state(), progress });
  /**
   * Reports that a load is over without a page. An iPhone loads another site in another process, and then doesn't report
   * this.
   */
  const reportNoPage = (url: string) => {
    if (isAndroid || new URL(url).origin === new URL(entries[at]?.url ?? BLANK).origin) reportProgress(1);
  };

  function begin(load: Load) {
    const current = entries[at];
    const [address, hash] = load.url.split('#');
    // Only the position in the page changes.
    if (load.index === undefined && hash !== undefined && address === current?.url.split('#')[0])
      return changeUrl(load.url, load.url !== current?.url);
    pending = load;
    stoppedUrl = '';
    // An iPhone stops loading the previous page now, and never reports its end.
    if (!isAndroid) isUnfinished = false;
    if (!isAndroid) report('topLoadingStart', state(load.url));
    reportProgress(0.1);
    const kept = load.index !== undefined && !load.isReload && entries[load.index]?.page;
    if (kept || load.url === BLANK || load.url.startsWith('blob:')) return commit(load, load.url);
    request(load.url, (answer) => pending === load && end(load, answer));
  }

  function end(load: Load, { type, url = load.url }: Answer) {
    if (type === 'page') return commit(load, url);
    pending = undefined;
    if (type === 'failure' || type === 'bad certificate') fail(load, url, type === 'failure');
    // Android reports a URL without content like a stopped one, and a download not at all.
    if (type === 'no content' && isAndroid) report('topLoadingFinish', state(url));
    if (type === 'download' && !isAndroid) report('topFileDownload', { downloadUrl: url });
    reportNoPage(url);
  }

  /** After a failure, Android contains an error page of its own, and an iPhone still the previous page. */
  function fail(load: Load, url: string, hasErrorPage: boolean) {
    if (!isAndroid) {
      const code = hasErrorPage ? -1005 : -1202;
      return report('topLoadingError', { ...state(), domain: 'NSURLErrorDomain', code, description: 'No answer' });
    }
    const description = hasErrorPage ? 'No answer' : 'SSL error: The certificate has expired';
    report('topLoadingFinish', { ...state(url), loading: false });
    report('topLoadingError', { ...state(url), loading: false, code: -6, description });
    if (!hasErrorPage) return;
    enter(load, { url, isError: true });
    report('topLoadingStart', state(url));
  }

  /** Makes an entry the current one. Loading the current URL again adds no entry. */
  function enter({ url, index, isReload }: Load, entry: Entry<Page>) {
    const left = entries[at];
    const page = left?.page;
    const isKept = !isAndroid && !isReload;
    if (page) leave(page, isKept);
    for (const one of entries) if (one.page === page && !(isKept && one === left)) one.page = undefined;
    at = index ?? (url === left?.url ? at : at + 1);
    if (index === undefined) entries.length = at;
    entries[at] = entry;
  }

  function commit(load: Load, url: string) {
    const kept = load.index === undefined || load.isReload ? undefined : entries[load.index]?.page;
    // An iPhone reports the first data before it contains the page, so `canGoBack` is still that of the previous page.
    if (!isAndroid) report('topLoadingProgress', { ...state(url), progress: 0.5 });
    pending = undefined;
    isUnfinished = true;
    enter(load, { url, page: kept });
    if (isAndroid) report('topLoadingStart', state(url));
    if (kept) resume(kept);
    else if (url !== BLANK) (entries[at] as Entry<Page>).page = open(url);
    if (isAndroid) reportProgress(0.5);
    if (kept || url === BLANK) finish();
  }

  /** Called when the page has loaded completely. Returns whether the phone reports that. */
  function finish() {
    const isReported = isUnfinished && !pending;
    isUnfinished = false;
    if (isReported) {
      reportProgress(1);
      report('topLoadingFinish', state());
    }
    return isReported;
  }

  /** Called when the page changes its own URL without loading another page. */
  function changeUrl(url: string, isStep: boolean) {
    const entry = { ...entries[at], url };
    if (isStep) entries.length = ++at;
    entries[at] = entry;
    reportChange();
  }

  /** An iPhone reports a changed URL as the end of a load, and names the URL that is loading if there is one. */
  const reportChange = () =>
    isAndroid ? report('topLoadingStart', state(entries[at]?.url)) : report('topLoadingFinish', state());

  function stop() {
    const stopped = pending?.url ?? (isUnfinished ? entries[at]?.url : undefined);
    if (!stopped) return;
    if (!entries.length) stoppedUrl = isAndroid ? stopped : '';
    pending = undefined;
    isUnfinished = false;
    if (isAndroid) report('topLoadingFinish', state(stopped));
    reportNoPage(stopped);
  }

  /** Reloads what the web view contains, and not the URL that is loading. */
  function reload() {
    const entry = entries[at];
    if (entry) begin({ url: entry.url, index: at, isReload: true });
    else if (isAndroid ? ownUrl() : !ownUrl()) begin({ url: ownUrl() || new URL(source).href });
  }

  function walk(step: number) {
    const index = at + step;
    const entry = entries[index];
    if (!entry) return;
    if (!entry.page || entry.page !== entries[at]?.page) return begin({ url: entry.url, index });
    // Going back within a page also stops the load of another one.
    if (pending) stop();
    at = index;
    reportChange();
  }

  return {
    /** Called when the app gives the web view another source. Ignores the URL that the web view has or loads already. */
    setSource(url = BLANK) {
      source = url;
      if (url !== ownUrl()) begin({ url: new URL(url).href });
    },
    commands: { stopLoading: stop, reload, goBack: () => walk(-1), goForward: () => walk(1) },
    /** Called when the page itself opens another URL. */
    follow: (url: string) => begin({ url, isFromPage: true }),
    changeUrl,
    /** Called when the page shows itself in an iframe. An iPhone recognises iframes only by their other URLs. */
    embedItself: () => os === 'ios' && report('topLoadingStart', state(entries[at]?.url)),
    /** Called when more of the page has arrived. */
    advance: () => isUnfinished && !pending && reportProgress(0.7),
    finish,
    /** Returns the page that the web view contains. */
    page: () => entries[at]?.page,
    entries: entries as readonly Readonly<Entry<Page>>[],
    at: () => at,
    state,
  };
}
