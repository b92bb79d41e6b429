/*
 * Runs the service behind real HTTP to check what a browser may read, how a lost answer looks to
 * the client, and who may reach the control paths. Each test has a service of its own on a free
 * port and closes the server even when a request fails.
 */
import { createService } from './createService';
import { createServer, startServer } from './server';

test('over HTTP a browser may read every header, and a lost answer breaks the connection', async () => {
  const service = createService();
  const { url, close } = await startServer(service);
  const requestCode = () =>
    fetch(`${url}/auth/email/request-code`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Origin: 'http://localhost:8081' },
      body: JSON.stringify({ email: 'аня@почта.рф', purpose: 'login' }),
    });
  try {
    const response = await requestCode();
    expect(await response.json()).toMatchObject({ ok: true });
    expect(Object.fromEntries(response.headers)).toMatchObject({
      'access-control-allow-origin': '*',
      'access-control-expose-headers': '*',
      'cache-control': 'no-store',
    });

    service.faults.add({ method: 'POST', path: '/auth', lose: 'answer' });
    await expect(requestCode()).rejects.toThrow();
    // An array must match in length too, so a client that silently repeated the lost request would
    // add a third attempt and fail here.
    expect(service.attempts).toMatchObject([{ body: { email: 'аня@почта.рф' } }, { lost: 'answer' }]);
  } finally {
    await close();
  }
});

test.each([
  ['127.0.0.1', 200],
  ['192.168.1.20', 403],
])('a control request from %s is answered %i', async (remoteAddress, status) => {
  const server = createServer(createService());
  server.server.on('connection', (socket) =>
    Object.defineProperty(socket, 'remoteAddress', { value: remoteAddress }),
  );
  const url = await server.listen({ port: 0, host: '127.0.0.1' });
  const response = await fetch(`${url}/__control/violations`).finally(() => server.close());
  expect(response.status).toBe(status);
});
