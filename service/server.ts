import cors from '@fastify/cors';
import Fastify, { type FastifyRequest } from 'fastify';
import type { Service } from './createService';
import { CONTROL_PREFIX } from './frame/controls';
import { ConnectionLost } from './frame/faults';

/** Leaves room for two photos that are too large, which the route then refuses in words. */
const BODY_LIMIT_BYTES = 96 * 1024 * 1024;

const isLoopback = (address: string) => address === '::1' || /^(::ffff:)?127\./.test(address);

function toRequest({ url, method, headers, body }: FastifyRequest): Request {
  return new Request(`http://service${url}`, {
    method,
    headers: Object.entries(headers).map(([name, value]): [string, string] => [name, String(value)]),
    body: body instanceof Buffer ? new Uint8Array(body) : undefined,
  });
}

/** Puts the service behind HTTP and does nothing else. */
export function createServer(service: Pick<Service, 'handle'>) {
  const server = Fastify({ bodyLimit: BODY_LIMIT_BYTES, forceCloseConnections: true });
  // The app sends no cookies, so the wildcard exposes the entity tag and every plan header.
  void server.register(cors, {
    methods: ['GET', 'POST', 'PUT', 'DELETE'],
    exposedHeaders: '*',
    maxAge: 7200,
  });
  server.removeAllContentTypeParsers();
  server.addContentTypeParser('*', { parseAs: 'buffer' }, (_request, body, done) => done(null, body));

  server.route({
    method: ['GET', 'POST', 'PUT', 'PATCH', 'DELETE'],
    url: '/*',
    async handler(incoming, reply) {
      const request = toRequest(incoming);
      if (new URL(request.url).pathname.startsWith(CONTROL_PREFIX) && !isLoopback(incoming.ip)) {
        return reply.code(403).send({ detail: { code: 'control_is_local' } });
      }
      try {
        return await service.handle(request);
      } catch (error) {
        if (!(error instanceof ConnectionLost)) throw error;
        // Browsers silently repeat a request whose kept-alive connection closes before the first byte.
        reply.hijack().raw.socket?.end('HTTP/1.1 200 OK\r\nContent-Length: 1\r\nContent-Length: 2\r\n\r\n');
      }
    },
  });
  return server;
}

/** Port 0 takes a free one. Another host than loopback lets a phone on the same network in. */
export async function startServer(service: Pick<Service, 'handle'>, { port = 0, host = '127.0.0.1' } = {}) {
  const server = createServer(service);
  const ownPort = Number(new URL(await server.listen({ port, host })).port);
  return { port: ownPort, url: `http://127.0.0.1:${ownPort}`, close: () => server.close() };
}
