import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { directoryClient } from './directoryClient';
import { defaultDirectoryFilter, type DirectoryFilter } from './directoryFilter';
import {
  type DirectoryMine,
  type DirectoryPage,
  type DirectorySuccess,
  type DirectoryTrainerPage,
  EMPTY_PAGE,
  withPublished,
} from './directoryRecords';
import {
  type ConfirmedChange,
  type DirectoryPath,
  mutateDirectory,
  pendingDirectory,
  subscribeToAttempts,
} from './mutateDirectory';

export type DirectoryPanel = 'trainer' | 'profile' | 'success' | 'request' | 'inbox' | 'terms';

interface DirectoryState {
  mine: DirectoryMine | null;
  /** One page at a time. */
  list: DirectoryPage | null;
  filter: DirectoryFilter;
  /** The one looked at last. */
  trainer: DirectoryTrainerPage | null;
  panel: DirectoryPanel | null;
  /** The publication that is being changed, null for a new one. */
  success: DirectorySuccess | null;
  busy: boolean;
  /** The trainer whose page is on its way, else empty. */
  opening: string;
  message: string;
  /** What kind of change waits to be sent again. */
  pending: DirectoryPath | null;
  /** It is being sent again. */
  isChecking: boolean;
}

/** Where a change is made, and done with once the service has it. */
const FORMS: Partial<Record<DirectoryPath, DirectoryPanel>> = {
  '/profile': 'profile',
  '/success': 'success',
  '/inquiries': 'request',
};

/** The directory as one member sees it, and what they have opened in it. */
export function createDirectory(owner: string, panel: DirectoryPanel | null = null) {
  const store = createStore<DirectoryState>({
    mine: null,
    list: null,
    filter: defaultDirectoryFilter,
    trainer: null,
    panel,
    success: null,
    busy: false,
    opening: '',
    message: '',
    pending: null,
    isChecking: false,
  });
  /** Of the list and of a trainer's page. */
  const loads = createNewestRun();
  let listOffset = 0;

  async function latest(work: (isCurrent: () => boolean) => Promise<void>, failure: string, opening = '') {
    const { isCurrent } = loads.begin();
    store.patch({ busy: true, opening, message: '' });
    try {
      await work(isCurrent);
    } catch (error) {
      if (isCurrent()) store.patch({ message: failureText(error, failure) });
    } finally {
      if (isCurrent()) store.patch({ busy: false, opening: '' });
    }
  }

  const load = (offset = 0) =>
    latest(async (isCurrent) => {
      const { filter } = store.get();
      const mine = await directoryClient.mine(owner);
      if (!isCurrent()) return;
      store.patch({ mine });
      const list = mine.blocked ? EMPTY_PAGE : await directoryClient.trainers(owner, filter, offset);
      const waiting = await pendingDirectory(owner);
      if (!isCurrent()) return;
      listOffset = offset;
      store.patch({ list, pending: waiting?.path ?? null });
    }, 'Не удалось загрузить рейтинг.');

  /** What is listed stays until the answer, and without one. */
  async function renewList() {
    const { list, filter, mine, busy } = store.get();
    if (!list || busy || mine?.blocked) return;
    const { isCurrent } = loads.begin();
    const renewed = await directoryClient.trainers(owner, filter, listOffset).catch(() => null);
    if (renewed && isCurrent()) store.patch({ list: renewed });
  }

  /** A late answer takes nobody away from what they have opened since. */
  function moveOn(from: DirectoryPanel | null, next: DirectoryPanel | null) {
    if (store.get().panel === from) store.patch({ panel: next });
  }

  function openTrainer(trainerId: string, offset = 0) {
    const from = store.get().panel;
    return latest(
      async (isCurrent) => {
        const trainer = await directoryClient.trainer(owner, trainerId, offset);
        if (!isCurrent()) return;
        store.patch({ trainer });
        moveOn(from, 'trainer');
      },
      'Карточка недоступна.',
      trainerId,
    );
  }

  function applyFilter(filter: DirectoryFilter) {
    store.patch({ filter, list: null });
    void load();
  }

  const readSlot = () =>
    pendingDirectory(owner).then(
      (waiting) => store.patch({ pending: waiting?.path ?? null }),
      () => {},
    );

  /** At once, or a form that is opened before the next load would begin with the texts from before. */
  function showConfirmed({ command: { path, body }, revision }: ConfirmedChange) {
    const { mine } = store.get();
    if (mine) store.patch({ mine: withPublished(mine, owner, path, { ...body, revision }) });
  }

  async function replay() {
    if (store.get().busy) return;
    const from = store.get().panel;
    store.patch({ busy: true, isChecking: true, message: '' });
    try {
      const change = await mutateDirectory(owner);
      showConfirmed(change);
      const { path } = change.command;
      if (from === null || from === FORMS[path]) moveOn(from, path === '/inquiries' ? 'inbox' : null);
      store.patch({ isChecking: false });
      await load();
    } catch (error) {
      store.patch({ message: failureText(error, 'Результат не подтверждён.') });
    } finally {
      store.patch({ busy: false, isChecking: false });
    }
  }

  const open = (next: DirectoryPanel) => store.patch({ panel: next });

  function close() {
    store.patch({ panel: null });
    void readSlot();
  }

  function setPendingCount(count: number) {
    const { mine } = store.get();
    if (mine) store.patch({ mine: { ...mine, pending_inquiries: count } });
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    /** For as long as the screen exists. */
    watch: () => subscribeToAttempts(() => void readSlot()),
    load: () => void load(),
    /** Over once the page is there, or a message says why not. */
    turnTo: load,
    openTrainer: (trainerId: string, offset?: number) => void openTrainer(trainerId, offset),
    applyFilter,
    replay: () => void replay(),
    open,
    openSuccess: (success: DirectorySuccess | null) => store.patch({ success, panel: 'success' }),
    close,
    /** After a change that was made in the panel. */
    finish(from: DirectoryPanel, next: DirectoryPanel | null, change?: ConfirmedChange) {
      if (change) showConfirmed(change);
      moveOn(from, next);
      void load();
    },
    setPendingCount,
    /** Whenever the screen comes into view: on another one the member may have changed roles or reviewed a trainer. */
    refresh() {
      void renewList();
      void directoryClient.mine(owner).then(
        ({ blocked, trainer_active, trainer_id, pending_inquiries }) => {
          const { mine } = store.get();
          // An open form goes by the texts and terms that it was opened with.
          if (mine)
            store.patch({ mine: { ...mine, blocked, trainer_active, trainer_id, pending_inquiries } });
        },
        () => {},
      );
    },
  };
}

export type Directory = ReturnType<typeof createDirectory>;
