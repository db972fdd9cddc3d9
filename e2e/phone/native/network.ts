/**
 * Fakes for network requests. All hosts below "localhost", which the wallet's settings use, lead to the test's sandbox.
 * Other hosts can't be reached.
 */
import type { Device } from '../device';
import type { WhileRunning } from '../timers';
import { SharedObject } from './sharedObjects';
import type { FakeModule } from './twins';

/**
 * The response object is passed to the request's constructor, and `send` later fills it in. The
 * app reads the result from that same response.
 */
export function networkModules(
  device: Device,
  sandboxUrl: string,
  whileRunning: WhileRunning,
): Record<string, FakeModule> {
  const { port } = new URL(sandboxUrl);

  class NativeResponse extends SharedObject {
    /**
     * Stays undefined until `send` has read the whole body. Until then the getters fall back, for
     * example to status -1 and an empty URL.
     */
    answer?: Response;
    body = new ArrayBuffer();

    get status() {
      return this.answer?.status ?? -1;
    }
    get statusText() {
      return this.answer?.statusText ?? '';
    }
    get url() {
      return this.answer?.url ?? '';
    }
    get redirected() {
      return this.answer?.redirected ?? false;
    }
    get _rawHeaders() {
      return [...(this.answer?.headers ?? [])];
    }
    async startStreaming() {
      // The body is already complete here, so it comes as one array over the same buffer, not in
      // pieces.
      return new Uint8Array(this.body);
    }
    async cancelStreaming() {}
    async arrayBuffer() {
      return this.body;
    }
    async text() {
      return new TextDecoder().decode(this.body);
    }
  }

  class NativeRequest extends SharedObject {
    readonly #aborting = new AbortController();
    readonly #response: NativeResponse;

    constructor(response: NativeResponse) {
      super();
      this.#response = response;
    }
    start(...given: Parameters<typeof this.send>) {
      return whileRunning(this.send(...given));
    }
    async send(address: string, { method, headers }: RequestInit, body?: Uint8Array<ArrayBuffer>) {
      const url = new URL(address);
      // Accepts "localhost" and "shop.localhost", but not "mylocalhost", because a dot or the
      // start of the name must come before it.
      if (!device.isOnline || !/(^|\.)localhost$/.test(url.hostname)) {
        throw new Error(`Unable to resolve host "${url.hostname}": No address associated with hostname`);
      }
      url.port = port;
      const answer = await fetch(url, { method, headers, body, signal: this.#aborting.signal });
      // The body is set before the answer, so a response that shows a status has its full body. If
      // reading fails, the status stays -1.
      this.#response.body = await answer.arrayBuffer();
      this.#response.answer = answer;
    }
    async cancel() {
      this.#aborting.abort();
    }
  }

  return {
    ExpoFetchModule: { NativeRequest, NativeResponse },
    ExpoNetwork: {
      getNetworkStateAsync: async () => ({ isConnected: device.isOnline, isInternetReachable: device.isOnline }),
    },
  };
}
