/*
 * Plays the other apps and the browser: links that the app opens are recorded, and `sendLinkToApp`
 * delivers one to its listeners.
 */
import type { Links } from './links.types';
import { phonePart } from './memoryPhone';
import { createSignal } from './signal';

export const otherApps = phonePart('otherApps', () => ({
  canOpen: (_url: string): boolean => true,
  opened: [] as string[],
  openedInApp: [] as string[],
  /** The link with which one of them started this app. */
  initialLink: null as string | null,
}));

/**
 * Kept in the module, not on the phone, so a restarted app begins without the old run's listeners.
 */
const incoming = createSignal<string>();

export const sendLinkToApp = incoming.emit;

export const links = {
  async open(url: string) {
    // A refused link is not recorded as opened.
    if (!otherApps.canOpen(url)) throw new Error('No app can open the link');
    otherApps.opened.push(url);
  },
  canOpen: async (url: string) => otherApps.canOpen(url),
  async openInApp(url: string) {
    otherApps.openedInApp.push(url);
    return 'opened';
  },
  getInitial: async () => otherApps.initialLink,
  listen: incoming.listen,
} satisfies Links;
