/*
 * Holds the history of one appointment in a store and reads it page by page. Opening or reloading
 * replaces the entries, and asking for earlier ones appends the next page at the cursor kept in
 * `before`. Each load begins a new run, and an answer whose run is no longer current is dropped.
 */
import type { ScheduleHistoryEntry } from '@/coaching/clients/records/schedule';
import { coachingSchedule } from '@/coaching/transport/coachingClients';
import { createStore } from '@/lib/createStore';
import { createNewestRun } from '@/lib/newestRun';

/** What has become of one appointment, newest first. */
export function createAppointmentHistory(owner: string, appointmentId: string) {
  const store = createStore({ entries: [] as ScheduleHistoryEntry[], before: '', message: '' });
  const loads = createNewestRun();

  async function load(before = ''): Promise<void> {
    const { isCurrent } = loads.begin();
    try {
      const page = await coachingSchedule.history(owner, appointmentId, before);
      if (!isCurrent()) return;
      // The entries already held are the newer ones, so they stay in front.
      const later = before ? store.get().entries : [];
      store.set({ entries: [...later, ...page.items], before: page.next_before, message: '' });
    } catch {
      // Only the message changes, so entries and cursor survive a failed load.
      if (isCurrent()) store.patch({ message: 'Не удалось загрузить историю.' });
    }
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    reload: () => void load(),
    loadEarlier: () => void load(store.get().before),
    open() {
      void load();
      return loads.cancel;
    },
  };
}
