import type { Links } from './links.types';

/** False when the browser takes it for a pop-up, as it does with whatever opens a while after the press. */
function openTab(url: string): boolean {
  const tab = window.open(url, '_blank');
  // The page behind the link must not reach back into the app.
  if (tab) tab.opener = null;
  return tab !== null;
}

export const links = {
  async open(url: string) {
    // For another program, such as the mail: a new tab would stay empty.
    if (!/^https?:/i.test(url)) window.location.assign(url);
    else if (!openTab(url)) throw new Error('The browser has blocked the new tab');
  },
  canOpen: async () => true,
  async openInApp(url: string) {
    if (!openTab(url)) window.location.assign(url);
    return 'opened';
  },
  getInitial: async () => window.location.href,
  // A link reaches a browser's page only by loading it anew.
  listen: () => () => {},
} satisfies Links;
