/**
 * Fake for the phones' web view, which shows the sandbox's sites. Each page has its own JavaScript context. The script
 * that the app injects runs there first, then the page's own script. Both send messages to the app over the bridge that
 * the web view adds to the page.
 */
import { request } from 'node:http';
import { text } from 'node:stream/consumers';
import { Window } from 'happy-dom';
import type { Device, Note } from '../device';
import type { Permissions } from './permissions';
import type { View } from './viewManager';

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

export function createWebPages({ device, note, permissions, sandboxUrl, emit, callModule }: Options) {
  let view: View | undefined;
  let source: Source | undefined;
  let address = '';
  let window: Window | undefined;
  let isLoaded = false;
  let isVisible = false;
  /** Texts that web pages have shown in the phone's dialogs, for example with `alert`. */
  const dialogs: string[] = [];
  const place = (url = address) => ({ url, title: '', loading: false, canGoBack: false, canGoForward: false });
  const tell = (type: string, payload: object) => view && emit(view, type, payload);

  /**
   * Fetches a page from the sandbox's own address and names the site in the `Host` header, because not every computer
   * can resolve host names that end in "localhost".
   */
  function fetchText(url: string): Promise<string> {
    const { hostname, port } = new URL(sandboxUrl);
    const { host, pathname, search } = new URL(url);
    return new Promise((resolve, reject) => {
      const asked = request({ hostname, port, path: pathname + search, headers: { host } }, (answer) =>
        resolve(text(answer)),
      );
      asked.on('error', reject).end();
    });
  }

  function run(code: string) {
    try {
      window?.eval(code);
    } catch (error) {
      note('page', `${address}: ${error instanceof Error ? error.stack : error}`);
    }
  }

  function createBridge(origin: string) {
    return {
      postMessage(data: string) {
        const { messagingModuleName } = view?.props ?? {};
        // On Android, the app learns only the origin of the page that sent a message, not the page's full URL.
        const nativeEvent = { ...place(device.os === 'android' ? origin : address), data };
        if (device.os === 'ios') tell('topMessage', nativeEvent);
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

  /**
   * Reports that a URL could not be loaded. Android then shows an error page under that URL, while an iPhone still shows
   * the previous page.
   */
  function fail(url: string) {
    if (device.os === 'ios') {
      address = window?.location.href ?? '';
      tell('topLoadingError', { ...place(), domain: 'NSURLErrorDomain', code: -1005, description: 'No answer' });
      return;
    }
    isLoaded = false;
    tell('topLoadingFinish', place(url));
    tell('topLoadingError', { ...place(url), code: -6, description: 'No answer' });
    tell('topLoadingStart', place(url));
  }

  async function loadPage() {
    const url = address;
    const html = await fetchText(url).catch(() => null);
    if (html === null) return fail(url);
    const { origin } = new URL(address);
    isLoaded = false;
    void window?.happyDOM.close();
    window = new Window({
      url: address,
      settings: { enableJavaScriptEvaluation: true, suppressInsecureJavaScriptEnvironmentWarning: true },
    });
    const show = (text: string) => void dialogs.push(text);
    Object.assign(window, { ReactNativeWebView: createBridge(origin), alert: show, confirm: show, prompt: show });
    Object.defineProperty(window.navigator, 'mediaDevices', { value: { getUserMedia } });
    Object.defineProperty(window.location, 'reload', { value: load });
    tell('topLoadingStart', place());
    run(`(function(){${view?.props.injectedJavaScriptBeforeContentLoaded}})()`);
    window.document.body.innerHTML = /<main>[\s\S]*<\/main>/.exec(html)?.[0] ?? '';
    if (html.includes('src="/app.js"')) run(await fetchText(`${origin}/app.js`));
    tell('topLoadingFinish', place());
    isLoaded = true;
  }

  const load = () => void loadPage().catch((error) => note('page', String(error)));

  /** Removes the page, as phones do when the app takes the URL away. */
  function clear() {
    address = 'about:blank';
    void window?.happyDOM.close();
    window = undefined;
    tell('topLoadingStart', place());
    tell('topLoadingFinish', place());
  }

  return {
    /**
     * Called after each layout. Loads a page if the app has given the view a new URL. `isShown` is false if
     * the app has hidden the view.
     */
    update(drawn: View, isShown: boolean) {
      isVisible = isShown;
      if (drawn.tag !== view?.tag) {
        source = undefined;
        address = '';
      }
      view = drawn;
      const next = drawn.props.newSource as Source | undefined;
      if (JSON.stringify(next) === JSON.stringify(source)) return;
      source = next;
      // Phones ignore a URL that is already shown.
      if (next?.uri === address) return;
      address = next?.uri ?? '';
      if (address) load();
      else clear();
    },
    command(name: string, [code]: unknown[]) {
      if (name === 'injectJavaScript') run(String(code));
      if (name === 'reload') load();
    },
    /** Returns the page's document, or undefined if the page hasn't loaded yet or is hidden. */
    document: () => (isLoaded && isVisible ? window?.document : undefined),
    dialogs,
    close: () => void window?.happyDOM.close(),
  };
}
