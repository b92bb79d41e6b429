import { SECOND_MS } from '@/lib/clock';
import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { createNewestRun, type Run } from '@/lib/newestRun';
import { appState } from '@/platform/appState';
import { directoryClient } from './directoryClient';
import type { InquiryPage } from './directoryRecords';

const PERIOD_MS = 30 * SECOND_MS;

interface InquiryFeedState {
  page: InquiryPage | null;
  /** Why the last load has failed, else empty. The page is an older one then. */
  error: string;
}

/** One page of the owner's inquiries, kept up to date while it is open and the app in the foreground. */
export function createInquiryFeed(owner: string, offset: number) {
  const store = createStore<InquiryFeedState>({ page: null, error: '' });
  const loads = createNewestRun();
  let isOpen = false;
  let running: Run | null = null;

  async function refresh() {
    if (!isOpen || !appState.isActive() || running) return;
    const run = (running = loads.begin());
    try {
      const page = await directoryClient.inquiries(owner, offset);
      if (run.isCurrent()) store.patch({ page, error: '' });
    } catch (error) {
      if (run.isCurrent()) store.patch({ error: failureText(error, 'Не удалось обновить запросы.') });
    } finally {
      if (running === run) running = null;
    }
  }

  /** What is on its way would show a former state. */
  function disown() {
    loads.cancel();
    running = null;
  }

  function open(): () => void {
    isOpen = true;
    store.patch({ error: '' });
    void refresh();
    const timer = setInterval(() => void refresh(), PERIOD_MS);
    const stop = appState.subscribe(() => {
      disown();
      void refresh();
    });
    return () => {
      isOpen = false;
      clearInterval(timer);
      stop();
      disown();
    };
  }

  return { get: store.get, subscribe: store.subscribe, open, refresh: () => void refresh() };
}
