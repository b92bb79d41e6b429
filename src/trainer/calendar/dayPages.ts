import type { ScheduleDayPage } from '@/coaching/clients/records/schedule';
import { onClear } from '@/lib/session/memberData';

const MAX_PAGES = 12;

/** The days of the calendar that were looked at, to be shown at once while they are read again. */
const pages = new Map<string, ScheduleDayPage>();

const keyOf = (owner: string, day: string) => `${owner}:${day}`;

function keep(owner: string, page: ScheduleDayPage) {
  pages.set(keyOf(owner, page.day), page);
  // A day that is read again keeps its place, so the one that was opened first goes.
  const [first] = pages.keys();
  if (pages.size > MAX_PAGES && first !== undefined) pages.delete(first);
}

/** After a change: a move touches two days, and each day tells of its whole month. */
function dropAllOf(owner: string) {
  for (const key of [...pages.keys()]) if (key.startsWith(keyOf(owner, ''))) pages.delete(key);
}

export const dayPages = {
  get: (owner: string, day: string) => pages.get(keyOf(owner, day)) ?? null,
  keep,
  dropAllOf,
  clear: () => pages.clear(),
};
onClear('answers', dayPages.clear);
