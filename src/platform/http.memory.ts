/*
 * Plays the network for tests: a request goes to network.server while online and otherwise fails
 * like a broken connection.
 */
import type { Http } from './http.types';
import { phonePart, whileRunning } from './memoryPhone';

const unreachable = () => Promise.reject(new TypeError('Network request failed'));

export const network = phonePart('network', () => ({
  online: true,
  /** Whoever is at the other end; a rejection reaches the app as a broken connection. */
  server: unreachable as (request: Request) => Promise<Response>,
}));

function unlessAborted(signal: AbortSignal | null | undefined, send: () => Promise<Response>) {
  return new Promise<Response>((resolve, reject) => {
    const abort = () => reject(Object.assign(new Error('Aborted'), { name: 'AbortError' }));
    // A request aborted beforehand is never sent.
    if (signal?.aborted) return abort();
    // Rejects at once, even if the server never answers; a late answer is then ignored.
    signal?.addEventListener('abort', abort);
    send()
      .then(resolve, reject)
      .finally(() => signal?.removeEventListener('abort', abort));
  });
}

export const http: Http = {
  async request(input, { signal, ...init } = {}) {
    await whileRunning();
    // Reads online only when sending, after the first whileRunning wait.
    const send = () => (network.online ? network.server(new Request(input, init)) : unreachable());
    return unlessAborted(signal, send).finally(whileRunning);
  },
};
