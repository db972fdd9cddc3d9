/**
 * Fake for the phones' web view, which shows the sandbox's sites. `webView.ts` decides what it loads and reports. Each
 * page has its own JavaScript context. The script that the app injects runs there first, then the page's own script. Both
 * send messages to the app over the bridge that the web view adds to the page.
 */
import { type IncomingMessage, request } from 'node:http';
import { text } from 'node:stream/consumers';
import { Window } from 'happy-dom';
import type { Device, Note } from '../device';
import type { Permissions } from './permissions';
import type { View } from './viewManager';
import { type Answer, createWebView } from './webView';

interface Options {
  device: Device;
  note: Note;
  permissions: Permissions;
  sandboxUrl: string;
  emit: (view: View, type: string, payload: object) => void;
  /**
   * Calls a function of the app. Android delivers the messages of web pages this way, and not as events of the view.
   */
  callModule: (name: string, method: string, payload: object) => void;
}

interface Source {
  uri?: string;
}

export const isWebView = ({ type }: View) => type === 'RNCWebView';

interface Page {
  window: Window;
  isLoaded: boolean;
}

export function createWebPages({ device, note, permissions, sandboxUrl, emit, callModule }: Options) {
  let view: View | undefined;
  let webView: ReturnType<typeof createWebView<Page>> | undefined;
  let source: Source | undefined;
  let isVisible = false;
  /** The pages that run or are kept in the phone's memory. */
  const windows = new Set<Window>();
  /** The contents of the pages that were requested last, by their URLs. */
  const contents = new Map<string, string>();
  /** Texts that web pages have shown in the phone's dialogs, for example with `alert`. */
  const dialogs: string[] = [];

  /**
   * Fetches a page from the sandbox's own address and names the site in the `Host` header, because not every computer
   * can resolve host names that end in "localhost".
   */
  function fetchUrl(url: string): Promise<IncomingMessage> {
    const { hostname, port } = new URL(sandboxUrl);
    const { host, pathname, search } = new URL(url);
    return new Promise((resolve, reject) => {
      const asked = request({ hostname, port, path: pathname + search, headers: { host } }, resolve);
      asked.on('error', reject).end();
    });
  }

  async function fetchPage(url: string): Promise<Answer> {
    try {
      const answer = await fetchUrl(url);
      contents.set(url, await text(answer));
      if (answer.statusCode === 204) return { type: 'no content' };
      return { type: answer.headers['content-disposition']?.startsWith('attachment') ? 'download' : 'page' };
    } catch {
      return { type: 'failure' };
    }
  }

  function run(window: Window | undefined, code: string) {
    try {
      window?.eval(code);
    } catch (error) {
      note('page', `${window?.location.href}: ${error instanceof Error ? error.stack : error}`);
    }
  }

  function createBridge(window: Window, url: string) {
    return {
      postMessage(data: string) {
        // A page in the phone's memory doesn't run.
        if (webView?.page()?.window !== window) return;
        const { messagingModuleName } = view?.props ?? {};
        // On Android, the app learns only the origin of the page that sent a message, not the page's full URL.
        const nativeEvent = { ...webView?.state(device.os === 'android' ? new URL(url).origin : url), data };
        if (device.os === 'ios') view && emit(view, 'topMessage', nativeEvent);
        else callModule('RNCWebViewMessagingModule', 'onMessage', { nativeEvent, messagingModuleName });
      },
    };
  }

  /**
   * Resolves if the user allows everything that the page wants to record. Otherwise rejects, even if a part of it is
   * allowed.
   */
  async function getUserMedia(wanted: { video?: boolean; audio?: boolean }) {
    const answers = [wanted.video && permissions.ask('camera'), wanted.audio && permissions.ask('microphone')];
    if (answers.some((answer) => answer && answer !== 'granted')) throw new Error('NotAllowedError');
  }

  function openPage(url: string): Page {
    const window = new Window({
      url,
      settings: { enableJavaScriptEvaluation: true, suppressInsecureJavaScriptEnvironmentWarning: true },
    });
    windows.add(window);
    const show = (text: string) => void dialogs.push(text);
    Object.assign(window, { ReactNativeWebView: createBridge(window, url), alert: show, confirm: show, prompt: show });
    Object.defineProperty(window.navigator, 'mediaDevices', { value: { getUserMedia } });
    Object.defineProperty(window.location, 'reload', { value: () => webView?.commands.reload() });
    for (const name of ['pushState', 'replaceState'] as const) {
      const change = window.history[name].bind(window.history);
      const changeAndReport: typeof change = (...given) => {
        change(...given);
        webView?.changeUrl(window.location.href, name === 'pushState');
      };
      Object.defineProperty(window.history, name, { value: changeAndReport });
    }
    const page = { window, isLoaded: false };
    void fill(page, url).catch((error) => note('page', String(error)));
    return page;
  }

  async function fill(page: Page, url: string) {
    const { window } = page;
    const owner = webView;
    // The page's scripts run after the web view has reported the page.
    await null;
    run(window, `(function(){${view?.props.injectedJavaScriptBeforeContentLoaded}})()`);
    const html = contents.get(url) ?? '';
    window.document.body.innerHTML = /<main>[\s\S]*<\/main>/.exec(html)?.[0] ?? '';
    if (html.includes('src="/app.js"')) run(window, await text(await fetchUrl(`${new URL(url).origin}/app.js`)));
    page.isLoaded = true;
    if (owner?.page() === page) owner.finish();
  }

  const tell = ({ window }: Page, type: 'pagehide' | 'pageshow', persisted: boolean) =>
    window.dispatchEvent(Object.assign(new window.Event(type), { persisted }));

  function leavePage(page: Page, isKept: boolean) {
    tell(page, 'pagehide', isKept);
    if (isKept) return;
    windows.delete(page.window);
    void page.window.happyDOM.close();
  }

  const createOne = (owner: View) =>
    createWebView<Page>({
      os: device.os,
      report: (type, payload) => emit(owner, type, payload),
      request: (url, answer) => void fetchPage(url).then(answer),
      open: openPage,
      leave: leavePage,
      resume: (page) => tell(page, 'pageshow', true),
    });

  return {
    /**
     * Called after each layout. Loads a page if the app has given the view a new URL. `isShown` is false if
     * the app has hidden the view.
     */
    update(drawn: View, isShown: boolean) {
      isVisible = isShown;
      if (drawn.tag !== view?.tag) {
        source = undefined;
        webView = createOne(drawn);
      }
      view = drawn;
      const next = drawn.props.newSource as Source | undefined;
      if (JSON.stringify(next) === JSON.stringify(source)) return;
      source = next;
      webView?.setSource(next?.uri);
    },
    command(name: string, [code]: unknown[]) {
      if (name === 'injectJavaScript') run(webView?.page()?.window, String(code));
      else webView?.commands[name as keyof typeof webView.commands]?.();
    },
    /** Returns the page's document, or undefined if the page hasn't loaded yet or is hidden. */
    document() {
      const page = webView?.page();
      return page?.isLoaded && isVisible ? page.window.document : undefined;
    },
    dialogs,
    close() {
      for (const window of windows) void window.happyDOM.close();
    },
  };
}
