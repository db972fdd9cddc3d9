/**
 * The phones' view of web pages. It shows the sandbox's sites, each page in a world of its own: first runs what the app
 * gives the view, then the page's own script, and both reach the app over the bridge that the view lays into the page.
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
  /** Android tells what pages say past the views. */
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
  /** What pages showed in the phone's own windows. */
  const dialogs: string[] = [];
  const place = (url = address) => ({ url, title: '', loading: false, canGoBack: false, canGoForward: false });
  const tell = (type: string, payload: object) => view && emit(view, type, payload);

  /** Not every computer knows names that end in "localhost". */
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
        // Android knows who speaks by the site alone.
        const nativeEvent = { ...place(device.os === 'android' ? origin : address), data };
        if (device.os === 'ios') tell('topMessage', nativeEvent);
        else callModule('RNCWebViewMessagingModule', 'onMessage', { nativeEvent, messagingModuleName });
      },
    };
  }

  /** A page records what the app may: all that it wants, or nothing. */
  async function getUserMedia(wanted: { video?: boolean; audio?: boolean }) {
    const answers = [wanted.video && permissions.ask('camera'), wanted.audio && permissions.ask('microphone')];
    if (answers.some((answer) => answer && answer !== 'granted')) throw new Error('NotAllowedError');
  }

  async function load() {
    const html = await fetchText(address);
    const { origin } = new URL(address);
    isLoaded = false;
    window?.happyDOM.close();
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

  return {
    /** After each drawing. */
    look(drawn: View) {
      if (drawn.tag !== view?.tag) source = undefined;
      view = drawn;
      const next = drawn.props.newSource as Source | undefined;
      if (JSON.stringify(next) === JSON.stringify(source)) return;
      source = next;
      address = next?.uri ?? '';
      if (address) load().catch((error) => note('page', String(error)));
    },
    command(name: string, [code]: unknown[]) {
      if (name === 'injectJavaScript') run(String(code));
      if (name === 'reload') load();
    },
    /** Nothing until the page is loaded. */
    document: () => (isLoaded ? window?.document : undefined),
    dialogs,
    close: () => void window?.happyDOM.close(),
  };
}
