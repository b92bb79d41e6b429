// npm start: the local service and the app's development server, until Ctrl-C.
import { once } from 'node:events';
import { createServer } from 'node:net';
import { pause } from '@/lib/clock';
import { createService } from '@service/createService';
import { startServer } from '@service/server';
import { startTool } from './runTool';
import { LONGEST_ADDRESS_BYTES } from './serveBuild';

async function isTaken(port: number, host?: string): Promise<boolean> {
  const probe = createServer();
  try {
    await once(probe.listen(port, host), 'listening');
    await once(probe.close(), 'close');
    return false;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EADDRINUSE') return true;
    throw error;
  }
}

async function freePort(wanted: number, user: string): Promise<number> {
  let port = wanted;
  // Some systems let a server on all addresses share its port with one on loopback.
  while ((await isTaken(port)) || (await isTaken(port, '127.0.0.1'))) port += 1;
  if (port !== wanted) console.log(`Port ${wanted} is taken, so ${user} uses ${port}.`);
  return port;
}

/** Asks for the page and its script, so that the first build is over when the address is printed. */
async function untilBuilt(appUrl: string) {
  for (;;) {
    try {
      const page = await (await fetch(appUrl, { headers: { Accept: 'text/html' } })).text();
      const script = /<script src="([^"]+)"/.exec(page)?.[1] ?? '/';
      return void (await (await fetch(new URL(script, appUrl))).arrayBuffer());
    } catch {
      await pause(300);
    }
  }
}

async function start() {
  const service = createService({
    sendCode: (email, code) => console.log(`\nSign-in code for ${email}: ${code}\n`),
    onViolation: ({ method, path, problem }) =>
      console.error(`Outside the contract: ${method} ${path}\n${problem}`),
  });
  const backEnd = await startServer(service, {
    port: await freePort(Number(process.env.PORT || 8787), 'the local service'),
    host: process.env.SERVICE_HOST,
  });

  const appPort = await freePort(Number(process.env.APP_PORT || 8081), 'the app');
  // Piped, because on a terminal of its own Expo would fill the screen with its menu.
  const expo = startTool('expo', ['start', '--port', String(appPort)], {
    env: {
      EXPO_PUBLIC_API_BASE_URL: process.env.EXPO_PUBLIC_API_BASE_URL || backEnd.url,
      // All screens in one build. Each would otherwise be compiled when it is first opened, which can take half a minute.
      EXPO_NO_METRO_LAZY: '1',
      NODE_OPTIONS: `${process.env.NODE_OPTIONS ?? ''} --max-http-header-size=${LONGEST_ADDRESS_BYTES}`,
    },
  });
  expo.stdout?.pipe(process.stdout);
  expo.stderr?.pipe(process.stderr);
  expo.on('exit', (code) => process.exit(code ?? 0));
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => expo.kill());

  const appUrl = `http://localhost:${appPort}`;
  const accounts = [...service.world.members.values()].filter(({ role }) => role !== 'extra');
  await untilBuilt(appUrl);
  console.log(`
Velmolab is running. Open ${appUrl} (it is made for a narrow window).

Sign in as one of these, or with any other address as a newcomer:
${accounts.map(({ email }) => `  ${email}`).join('\n')}

No e-mail is sent: the sign-in code appears here, in this terminal.
The local service is at ${backEnd.url} and forgets everything when it ends. Ctrl-C ends both.
`);
}

void start();
