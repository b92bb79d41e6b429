/*
 * Plays the native half of Expo's `fetch`. A request is made around an empty response; `start`
 * gets the answer from the in-memory network, puts it and its whole body into that response, and
 * only then lets the app read. Being offline, cancelling and a failing service all end as an error
 * of the app's own `Error` class.
 */
import { network } from '@/platform/http.memory';
import type { Engine } from './engine';
import { EventEmitter } from './nativeModule';

const NO_CONNECTION = 'java.net.UnknownHostException: Unable to resolve host';
const JPEG_START = [0xff, 0xd8, 0xff, 0xe0];

/** As on Android, a body that breaks off is no failure: the app gets what has arrived. */
async function arrivedOf(response: Response): Promise<Buffer> {
  const chunks: Uint8Array[] = [];
  const collector = new WritableStream({ write: (chunk) => void chunks.push(chunk) });
  await response.body?.pipeTo(collector).catch(() => {});
  return Buffer.concat(chunks);
}

async function answerTo(url: string, init: RequestInit): Promise<Response> {
  // Comes before the check of the network, so a picked photo can be read while the phone is
  // offline.
  if (url.startsWith('file:')) return new Response(Uint8Array.from(JPEG_START));
  if (!network.online) throw new Error(NO_CONNECTION);
  return network.server(new Request(url, init));
}

/** Expo's `fetch`, joined to whichever service `startService` has put at the network's end. */
export function fetchModule({ own, soon }: Engine) {
  class NativeResponse extends EventEmitter {
    #response = new Response();
    #body: Buffer = Buffer.alloc(0);

    /**
     * Static, so it can set the private fields without adding a method to the object that the app
     * holds.
     */
    static async receive(target: NativeResponse, response: Response) {
      target.#response = response;
      target.#body = await arrivedOf(response);
    }

    // Expo's subclass reaches these through `super`, so they cannot be fields.
    get _rawHeaders() {
      return [...this.#response.headers];
    }
    get status() {
      return this.#response.status;
    }
    text() {
      return soon(() => this.#body.toString());
    }
    arrayBuffer() {
      // `from` copies into an array of the exact length, while a small Node Buffer can lie in a
      // pool shared with other data.
      return soon(() => own.Uint8Array.from(this.#body).buffer);
    }
    startStreaming() {
      return soon(() => own.Uint8Array.from(this.#body));
    }
    cancelStreaming() {}
  }

  class NativeRequest {
    cancel = () => {};

    constructor(private readonly response: NativeResponse) {}

    async start(url: string, { method, headers }: RequestInit, body: Uint8Array | null) {
      // The answer, the failure or `cancel` decides, whichever comes first, since a promise
      // settles once. Cancelling frees the app but does not stop the request, which still runs to
      // its end at the service.
      const failure = await new Promise<string | null>((end) => {
        this.cancel = () => end('Fetch request has been canceled');
        answerTo(url, { method, headers, body: body && Buffer.from(body) })
          .then((answer) => NativeResponse.receive(this.response, answer))
          .then(
            () => end(null),
            () => end(NO_CONNECTION),
          );
      });
      // Moves the outcome into a task of the engine. After `kill` that task does nothing, so a
      // dead app never hears of the answer.
      await soon(() => {});
      if (failure) throw new own.Error(failure);
    }
  }

  return { NativeRequest, NativeResponse };
}
