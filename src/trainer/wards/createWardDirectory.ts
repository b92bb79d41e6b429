import type { WardProfileProjection } from '@/coaching/clients/createDataClient';
import type { WardDayDetail, WardRosterCard } from '@/coaching/clients/records/wardDay';
import { localDay } from '@/coaching/kit/monthDays';
import { coachingData, coachingWorkspace } from '@/coaching/transport/coachingClients';
import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import type { LocalDay } from '@/lib/localDay';
import { createNewestRun } from '@/lib/newestRun';
import { appEvents } from '@/platform/appEvents';
import { appState } from '@/platform/appState';
import { isRefused } from './isRefused';

export interface OpenWard {
  card: WardRosterCard;
  /** Null until it has been read once. */
  detail: WardDayDetail | null;
  /** Null as well when the ward doesn't show it. */
  profile: WardProfileProjection | null;
  /** Off while it is in doubt whether the trainer may still see the ward: then nothing of them is shown. */
  isReady: boolean;
}

export interface WardDirectoryState {
  day: LocalDay;
  /** As typed. */
  search: string;
  cards: WardRosterCard[];
  /** Empty when there are no more. */
  nextCursor: string;
  isLoading: boolean;
  /** Why the last reading has failed, of the roster or of the open ward. */
  message: string;
  ward: OpenWard | null;
}

const SEARCH_AFTER_MS = 300;

/** The trainer's wards on one day, and the one of them that is open. */
export function createWardDirectory() {
  const store = createStore<WardDirectoryState>({
    day: localDay(),
    search: '',
    cards: [],
    nextCursor: '',
    isLoading: false,
    message: '',
    ward: null,
  });
  /** One for all: whatever the trainer does next, no late page or ward may undo it. */
  const runs = createNewestRun();
  let query = '';
  let searchTimer: ReturnType<typeof setTimeout> | undefined;
  let isFocused = false;
  let today = store.get().day;

  /** The page may stay open for days. A roster of today is one of the new day then. */
  function followDate() {
    const { day } = store.get();
    const before = today;
    today = localDay();
    if (day === before) store.patch({ day: today });
  }

  function disown() {
    runs.cancel();
    store.patch({ isLoading: false });
  }

  /** Forgets everybody. Not the same as closing a ward, which leaves the roster as it was. */
  function clear() {
    disown();
    store.patch({ cards: [], nextCursor: '', ward: null });
  }

  async function loadPage(cursor = ''): Promise<void> {
    if (store.get().isLoading) return;
    if (!cursor) followDate();
    const { isCurrent } = runs.begin();
    store.patch({ isLoading: true, message: '' });
    try {
      const page = await coachingWorkspace.roster(store.get().day, query, cursor);
      if (!isCurrent()) return;
      const before = cursor ? store.get().cards : [];
      store.patch({
        cards: withoutRepeats([...before, ...page.items]),
        nextCursor: page.next_cursor,
        isLoading: false,
      });
    } catch (error) {
      if (isCurrent()) store.patch({ isLoading: false, message: failureText(error, 'Список недоступен.') });
    }
  }

  async function readWard(card: WardRosterCard): Promise<void> {
    disown();
    const { isCurrent } = runs.begin();
    store.patch({ message: '' });
    try {
      const detail = await coachingWorkspace.detail(card.user_id, store.get().day);
      const maySeeProfile = isCurrent() && detail.access.scopes.includes('profile.read');
      const profile = maySeeProfile ? await coachingData.profile(card.user_id) : null;
      if (!isCurrent()) return;
      const { alias, icon, phone } = detail;
      const fresh = { ...card, alias, icon, phone };
      store.patch({
        ward: { card: fresh, detail, profile, isReady: true },
        cards: store.get().cards.map((listed) => (listed.user_id === card.user_id ? fresh : listed)),
      });
    } catch (error) {
      if (!isCurrent()) return;
      if (isRefused(error)) clear();
      const { ward } = store.get();
      store.patch({
        ward: ward && { ...ward, isReady: false },
        message: failureText(error, 'Профиль недоступен.'),
      });
    }
  }

  function openWard(card: WardRosterCard) {
    clearTimeout(searchTimer);
    store.patch({
      ward: { card: { ...card, phone: '' }, detail: null, profile: null, isReady: false },
    });
    void readWard(card);
  }

  function refresh() {
    const { ward } = store.get();
    void (ward ? readWard(ward.card) : loadPage());
  }

  function applySearch() {
    const typed = store.get().search.trim();
    if (typed === query) return;
    query = typed;
    clear();
    void loadPage();
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    openWard,
    refresh,
    showMore: () => void loadPage(store.get().nextCursor),

    search(text: string) {
      store.patch({ search: text });
      clearTimeout(searchTimer);
      searchTimer = setTimeout(applySearch, SEARCH_AFTER_MS);
    },

    setDay(day: LocalDay) {
      if (day === store.get().day) return;
      clear();
      store.patch({ day });
      void loadPage();
    },

    /** The roster shows again as it was. */
    closeWard() {
      disown();
      store.patch({ ward: null, message: '' });
      // Typed just before the ward was opened.
      applySearch();
    },

    /** After the coaching has ended. */
    removeWard(id: string) {
      disown();
      store.patch({ ward: null, cards: store.get().cards.filter(({ user_id }) => user_id !== id) });
      void loadPage();
    },

    focus() {
      isFocused = true;
      void loadPage();
    },
    blur() {
      isFocused = false;
      clearTimeout(searchTimer);
      clear();
    },

    /** For as long as the screen exists. */
    open(): () => void {
      const stops = [
        appState.subscribe((isActive) => {
          disown();
          const { ward } = store.get();
          store.patch({ ward: ward && { ...ward, isReady: false } });
          if (isActive && isFocused) refresh();
        }),
        appEvents.listen('velmo.auth.session.invalidated', clear),
      ];
      return () => {
        clearTimeout(searchTimer);
        runs.cancel();
        stops.forEach((stop) => stop());
      };
    },
  };
}

export type WardDirectory = ReturnType<typeof createWardDirectory>;

const withoutRepeats = (cards: WardRosterCard[]) => [
  ...new Map(cards.map((card) => [card.user_id, card])).values(),
];
