/*
 * Checks both ways of opening a payment link and what gets logged meanwhile. The console's output
 * is gathered into one string, which is examined after each test: the bank must be recognisable in
 * it, the rest of the link absent.
 */
import { otherApps } from '@/platform/links.memory';
import { links } from '@/platform/links';
import { openPaymentUrl } from './openPaymentUrl';

const LINK = 'https://Bank.example/pay?order=secret';

let logged: string;
beforeEach(() => {
  logged = '';
  const note = (...line: unknown[]) => void (logged += JSON.stringify(line));
  jest.spyOn(console, 'info').mockImplementation(note);
  jest.spyOn(console, 'warn').mockImplementation(note);
});
afterEach(() => {
  jest.restoreAllMocks();
  expect(logged).toContain('bank');
  expect(logged).not.toContain('secret');
});

test('a link that no app takes opens within the app, and the log never holds it', async () => {
  jest.spyOn(links, 'open').mockRejectedValue(new Error(`Could not open URL '${LINK}': no activity`));
  await openPaymentUrl(LINK);
  expect(otherApps.openedInApp).toEqual([LINK]);
  expect(logged).toContain('no activity');
});

test('without the bank’s app its own link can’t be opened, and the member is told', async () => {
  otherApps.canOpen = () => false;
  await expect(openPaymentUrl('bank-app://pay/secret')).rejects.toThrow(/^Не удалось открыть платёжную/);
  expect(otherApps.openedInApp).toEqual([]);
});
