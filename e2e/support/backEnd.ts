import { network } from '@/platform/http.memory';
import { ConnectionLost } from '@service/frame/faults';
import { startServer } from '@service/server';

/**
 * Opens the in-memory network to a browser, over real HTTP on a free port. Whichever service `startService` has
 * put at its end answers, so a journey steers the service just as any other test does.
 */
export function startBackEnd() {
  return startServer({
    handle: (request) =>
      network.online ? network.server(request) : Promise.reject(new ConnectionLost('request')),
  });
}
