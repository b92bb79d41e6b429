/*
 * Starts the service as a local process and uses the console for what it has to tell: sign-in
 * codes, requests outside the contract, the address and the accounts to try.
 */
import { createService } from './createService';
import { startServer } from './server';

const DEFAULT_PORT = 8787;

const service = createService({
  sendCode: (email, code) => console.log(`Sign-in code for ${email}: ${code}`),
  onViolation: ({ method, path, problem }) =>
    console.error(`Outside the contract: ${method} ${path}\n${problem}`),
});

// With || an empty PORT also means 8787; ?? would turn it into port 0.
startServer(service, { port: Number(process.env.PORT || DEFAULT_PORT), host: process.env.SERVICE_HOST }).then(
  ({ url }) => {
    console.log(`Local service: ${url}`);
    const accounts = [...service.world.members.values()].filter(({ role }) => role !== 'extra');
    console.log(`Accounts to try: ${accounts.map(({ email }) => email).join(', ')}`);
  },
  (error: unknown) => {
    console.error(`The local service did not start. ${String(error)}`);
    process.exitCode = 1;
  },
);
