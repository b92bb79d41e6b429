/*
 * Keeps the state of a member's review form outside React: what the service has, which command
 * still waits, and what to tell the member. A form has to be opened before it can publish, as
 * publishing needs a loaded review state and drops its outcome once closed. A confirmed command
 * leads to a reload and then to onSaved; a failed one has the delivery slot read again, to learn
 * whether it still waits. Of overlapping loads the newest alone may write, and a second send is
 * turned away while one runs.
 */
import type { OwnTrainerReview, TrainerReviewCommand } from '@/coaching/clients/createTrainerReviewClient';
import { coachingReviews } from '@/coaching/transport/coachingClients';
import { createStore } from '@/lib/createStore';
import { messageOf } from '@/lib/failureText';
import { errorFields, log } from '@/lib/log';
import { createNewestRun } from '@/lib/newestRun';
import { readRecord } from '@/lib/read';
import { watchMember } from '@/lib/session/memberTurn';
import { crypto } from '@/platform/crypto';
import { reviewDelivery } from './reviewDelivery';

/**
 * What the member types; reviewCommand adds the ids, the revision and the withdrawn flag.
 */
export type ReviewEntries = Pick<TrainerReviewCommand, 'stars' | 'display_name' | 'comment'>;

interface ReviewFormState {
  /** What the service has of the member; null before the first answer. */
  own: OwnTrainerReview | null;
  /** Has had no answer yet, perhaps about another trainer. Nothing else can be published before. */
  pending: TrainerReviewCommand | null;
  /** Both are as they are now. */
  isLoaded: boolean;
  isBusy: boolean;
  message: string;
}

/** The member's own review of a trainer. */
export function createReviewForm(owner: string, trainer: string, onSaved: () => void) {
  const store = createStore<ReviewFormState>({
    own: null,
    pending: null,
    isLoaded: false,
    isBusy: true,
    message: '',
  });
  const loads = createNewestRun();
  let isOpen = false;
  // Set before the first await, so a second press is stopped even if the screen has not yet
  // redrawn as busy.
  let isSending = false;

  /** Afterwards the form shows the message, such as how a publication has ended. */
  async function load(message = ''): Promise<void> {
    const { isCurrent } = loads.begin();
    // The old review and pending command stay in the store meanwhile; isLoaded turns false to lock
    // the form around them.
    store.patch({ isLoaded: false, isBusy: true, message });
    try {
      // Both answers are needed before the form unlocks: with the waiting command unknown, a
      // second one could be made beside it.
      const [own, pending] = await Promise.all([
        coachingReviews.mine(owner, trainer),
        reviewDelivery.pending(owner),
      ]);
      if (isCurrent()) store.patch({ own, pending, isLoaded: true, isBusy: false });
    } catch (error) {
      log.warn('An own review failed to load', errorFields(error));
      // A newer load or a closed form owns the state by now, so this failure goes to the log
      // alone.
      if (!isCurrent()) return;
      const failure = 'Не удалось загрузить ваш отзыв. Повторите проверку.';
      // Keeps the message given to load, so a failed reload after a publication reads as published
      // first and not reloaded second. An empty message is filtered out.
      store.patch({ isBusy: false, message: [message, failure].filter(Boolean).join(' ') });
    }
  }

  function open(): () => void {
    isOpen = true;
    void load();
    return () => {
      // A send under way is not stopped by this; publish looks at the flag afterwards and leaves
      // the store alone.
      isOpen = false;
      loads.cancel();
    };
  }

  /** Sends what waits, else the entries. True once the service has confirmed it. */
  async function publish(entries: ReviewEntries, withdrawn: boolean): Promise<boolean> {
    const { own, pending } = store.get();
    // Without own there is no link or revision to build on, so even a waiting command has to stay
    // until a load succeeds.
    if (isSending || !own) return false;
    // Taken before anything is awaited, to notice a change of member while the command is on its
    // way.
    const isSameMember = watchMember();
    isSending = true;
    store.patch({ isBusy: true, message: '' });
    try {
      // A waiting command goes out as it is, with its old request_id, and the entries and the flag
      // passed in are then ignored.
      const command = pending ?? reviewCommand(trainer, own, entries, withdrawn);
      await reviewDelivery.deliver(owner, command);
      if (!isOpen || !isSameMember()) return false;
      // Cleared ahead of the reload, as a failing load leaves pending untouched and would show a
      // confirmed command as still waiting.
      store.patch({ pending: null });
      // The text follows the command sent, which may be an older one than the press asked for.
      // Load handles its own failures, so the publication still counts as confirmed.
      await load(command.withdrawn ? 'Отзыв скрыт из общего списка.' : 'Отзыв опубликован.');
      onSaved();
      return true;
    } catch (error) {
      log.warn('A review was not confirmed', errorFields(error));
      if (isOpen) await showFailure(error);
      return false;
    } finally {
      isSending = false;
    }
  }

  // Sorts a failure into three. Rude text is tested first, so that whatever its status the form
  // stays loaded for a correction. Otherwise 403 and 409 mean that access or review has changed,
  // and isLoaded turns false until a reload. The rest ask the member to check the same
  // publication. If the slot cannot be read, the former pending stays and the form is locked too.
  async function showFailure(error: unknown) {
    const { status, code } = readRecord(error);
    const isRude = code === 'coaching_public_text_profanity';
    const isOutdated = !isRude && (status === 403 || status === 409);
    const outcome = isOutdated
      ? 'Доступ или отзыв изменились. Повторите загрузку.'
      : 'Проверьте результат той же публикации.';
    const message = isRude ? messageOf(error) : outcome;
    await reviewDelivery.pending(owner).then(
      (pending) => store.patch({ pending, message, isBusy: false, isLoaded: !isOutdated }),
      () => store.patch({ message, isBusy: false, isLoaded: false }),
    );
  }

  return { get: store.get, subscribe: store.subscribe, open, load, publish };
}

/** Waiting commands are compared as texts: keep the order of the fields. */
const reviewCommand = (
  trainer: string,
  { link_id, review }: OwnTrainerReview,
  { stars, display_name, comment }: ReviewEntries,
  withdrawn: boolean,
): TrainerReviewCommand => ({
  request_id: crypto.randomUuid(),
  trainer_id: trainer,
  link_id: link_id || (review?.link_id ?? ''),
  base_revision: review?.revision ?? 0,
  stars,
  display_name: display_name.trim(),
  comment: comment.trim(),
  withdrawn,
});
