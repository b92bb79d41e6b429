/*
 * Keeps one page of a trainer's public reviews and swaps it for another on request. Each load
 * registers as the newest, so a slow earlier answer cannot overwrite a later one. Opening starts
 * the first page and returns the function that cancels.
 */
import type { TrainerReviewPage } from '@/coaching/clients/createTrainerReviewClient';
import { coachingReviews } from '@/coaching/transport/coachingClients';
import { createStore } from '@/lib/createStore';
import { errorFields, log } from '@/lib/log';
import { createNewestRun } from '@/lib/newestRun';

interface TrainerRatingState {
  /** The one in view: each takes the place of the last. */
  page: TrainerReviewPage | null;
  isBusy: boolean;
  error: string;
}

/** What wards say of a trainer in public, for the owner to read. */
export function createTrainerRating(owner: string, trainer: string) {
  // Busy from the start, although nothing loads before open is called.
  const store = createStore<TrainerRatingState>({ page: null, isBusy: true, error: '' });
  const loads = createNewestRun();

  async function load(offset = 0): Promise<void> {
    const { isCurrent } = loads.begin();
    // Clears the error but not the page, so the last one stays readable during the load and after
    // a failure.
    store.patch({ isBusy: true, error: '' });
    try {
      const page = await coachingReviews.list(owner, trainer, offset);
      if (isCurrent()) store.patch({ page, isBusy: false });
    } catch (error) {
      log.warn("A trainer's rating failed to load", errorFields(error));
      if (!isCurrent()) return;
      store.patch({ isBusy: false, error: 'Не удалось загрузить рейтинг. Попробуйте ещё раз.' });
    }
  }

  function open(): () => void {
    void load();
    return loads.cancel;
  }

  return { get: store.get, subscribe: store.subscribe, load, open };
}
