/*
 * Holds the state of the evening screen and carries out what the member does there. A load fetches
 * the card, shows it, and then fetches the archive; a newer load outdates an older one. Saving,
 * rating and rebuilding run through a common wrapper that marks them as busy, tells failures and
 * stops touching the state once another member has signed in. Each answered write raises a
 * counter, by which a load notices that its card may be older than the write. What the card means
 * is left to cardStatusOf, and events are sent along the way.
 */
import { createStore } from '@/lib/createStore';
import { hasCompleteDayReviewAnswers } from '@/lib/dayReview/dayReviewAnswers';
import { failureText, refusalText } from '@/lib/failureText';
import { localToday } from '@/lib/localDay';
import { createNewestRun } from '@/lib/newestRun';
import { getProfileUserId } from '@/lib/plan/planQuery';
import { getCachedProfile } from '@/lib/profile/profileStore';
import { invalidateProgressSnapshot } from '@/lib/progress/progressSnapshotStore';
import { readRecord } from '@/lib/read';
import { memberTurn, watchMember } from '@/lib/session/memberTurn';
import { alerts } from '@/platform/alerts';
import {
  type DayReviewAnswers,
  EMPTY_ANSWERS,
  savedAnswersFromReview,
  type SelfHypothesis,
  typedSteps,
} from './answers/eveningForm';
import { cardStatusOf } from './cardStatus';
import { createProductEvents } from './createProductEvents';
import {
  getDayReviewArchive,
  getDayReviewCard,
  type ProductEventMetadata,
  type ProductEventName,
  rebuildDayReview,
  sendDayReviewFeedback,
  sendEveningAnswers,
} from './eveningClient';
import {
  type FeedbackChoice,
  type FeedbackDetails,
  feedbackPatchForSelection,
  isAccuracy,
} from './feedback/feedbackChoices';
import {
  type DayReviewScreenState,
  type DossierLayer,
  type EveningPanelId,
  INITIAL_STATE,
} from './dayReviewState';
import { type DayReviewArchive, EMPTY_ARCHIVE } from './records/dayReviewArchive';
import type { DayReviewCard } from './records/dayReviewCard';

const TITLE = 'Карта дня';
const DAY_IS_OVER = 'Наступил новый день, а ответы были за прошлый, поэтому они не отправлены.';
/**
 * The service's code for facts that changed between the shown fingerprint and the rebuild.
 */
const FACTS_CHANGED_AGAIN = 'day_review_evidence_changed_retry';

const tell = (error: unknown) => alerts.show(TITLE, refusalText(error, 'Не получилось. Попробуй ещё раз.'));

/**
 * Keeps a selection while its entry exists. With no brief the list is undefined and becomes empty,
 * so the result is null.
 */
const keptIn = (entries: { id: string }[] = [], id: string | null) =>
  entries.some((entry) => entry.id === id) ? id : null;

export type DayReviewStore = ReturnType<typeof createDayReview>;

/** One for the app's life: it starts over by itself when another member takes the phone. */
export function createDayReview() {
  const store = createStore(INITIAL_STATE);
  const loads = createNewestRun();
  // Empty until a card has been received for the member. Writes need a card first, so they find it
  // filled.
  let userId = '';
  // Not reset with the member: loads compare it with its earlier value, and the number itself
  // means nothing.
  let writesAnswered = 0;
  let sendEvent = createProductEvents();

  // Cancelling comes first, so that a load still under way can't write the former member's data
  // into the fresh state. A new event sender forgets what was told for the one before.
  memberTurn.subscribe(() => {
    loads.cancel();
    store.set(INITIAL_STATE);
    userId = '';
    sendEvent = createProductEvents();
  });

  // The caller's metadata is spread last and wins. That matters before a save, when the hypothesis
  // is in the form but not yet on the card.
  function track(event: ProductEventName, metadata: Partial<ProductEventMetadata>) {
    const { card } = store.get();
    const { savedAnswers } = cardStatusOf(card);
    const day = (card?.ymd || card?.existing_review?.ymd || '').slice(0, 10);
    sendEvent({ userId, day }, event, {
      has_self_hypothesis: !!savedAnswers?.self_hypothesis,
      review_status: 'submitted',
      ...metadata,
    });
  }

  function aboutReading() {
    const { narrative } = cardStatusOf(store.get().card);
    return {
      relation: narrative?.self_hypothesis_frame?.relation || 'none',
      confidence_level: narrative?.data_confidence?.level || 'unknown',
    };
  }

  function showCard(card: DayReviewCard) {
    const { status, submitted, narrative } = cardStatusOf(card);
    const review = card.existing_review;
    // A request names no day, so what was typed on one must not be there to be sent on the next.
    const isAnotherDay = card.ymd !== store.get().card?.ymd;
    // The later spread wins: a card of another day first empties the form, and an unfinished
    // review saved on it then fills the form again. A finished one leaves the form alone.
    store.patch({
      card,
      ...(isAnotherDay && { answers: EMPTY_ANSWERS, panel: null }),
      ...(review && !submitted && { answers: savedAnswersFromReview(review.answers) }),
    });

    track('screen_opened', { review_status: status });
    if (status === 'submitted' && narrative) track('review_revealed', aboutReading());
  }

  // Selections point into the archive, so one whose day, cluster or pattern is gone is cleared
  // instead of staying on nothing.
  function showArchive(archive: DayReviewArchive) {
    const { activeYmd, activeClusterId, activePatternId } = store.get();
    store.patch({
      archive,
      activeYmd: archive.items.some(({ ymd }) => ymd === activeYmd) ? activeYmd : null,
      activeClusterId: keptIn(archive.brief?.clusters, activeClusterId),
      activePatternId: keptIn(archive.brief?.pattern_memory.cards, activePatternId),
    });
  }

  /** Fails when the card does not come, and leaves the archive alone then. A newer load silences an older one. */
  async function load(): Promise<void> {
    const run = loads.begin();
    // Taken before the request goes out; a write answered from here on makes the card doubtful.
    const writesBefore = writesAnswered;
    try {
      const owner = getProfileUserId(await getCachedProfile());
      const sender = { userId: owner, signal: run.signal };
      const card = await getDayReviewCard(sender);
      if (!run.isCurrent()) return;
      // It may have been answered before the write.
      if (writesBefore !== writesAnswered) return load();

      // Set after the check, so a load that was overtaken can't bring back a former member's id.
      userId = owner;
      showCard(card);
      // A missing archive counts as empty and does not fail the load, since the card is already in
      // sight.
      const archive = await getDayReviewArchive(sender).catch(() => EMPTY_ARCHIVE);
      if (run.isCurrent()) showArchive(archive);
    } catch (error) {
      // An overtaken load ends without an error, so its caller has nothing to report.
      if (!run.isCurrent()) return;
      store.patch({ failure: failureText(error, '') });
      throw error;
    } finally {
      if (run.isCurrent()) store.patch({ loading: false });
    }
  }

  /** For each time that the screen comes into view, also with the app. Today's card stays once it is open. */
  async function open() {
    // Loading is read before the load starts. It is true until the first attempt ends, so later
    // failures at a mere look at the screen stay quiet.
    const { loading, card, submitting } = store.get();
    // A locked card is asked for at each look, as it may have been unlocked since. So is an open
    // one from another day.
    if (submitting || (card?.unlocked && card.ymd === localToday())) return;
    await load().catch((error: unknown) => loading && tell(error));
  }

  async function refresh() {
    // A save asks for the day first, and loads at its end.
    if (store.get().submitting) return;
    store.patch({ refreshingScreen: true });
    await load().catch(() => {});
    store.patch({ refreshingScreen: false });
  }

  /** Ends quietly when the member has left meanwhile. */
  async function write(
    busy: Partial<DayReviewScreenState>,
    task: (isSameMember: () => boolean) => Promise<void>,
  ) {
    const isSameMember = watchMember();
    store.patch(busy);
    // Errors of a member who has left are dropped: the alert would reach the next one.
    await task(isSameMember).catch((error: unknown) => isSameMember() && tell(error));
    // After a change of member the flags were already reset along with the state.
    if (isSameMember()) store.patch({ submitting: false, refreshing: false, feedbackSubmitting: null });
  }

  async function submit() {
    const { card, answers, submitting } = store.get();
    if (submitting || !card?.unlocked || !hasCompleteDayReviewAnswers(answers)) return;
    await write({ submitting: true }, async (isSameMember) => {
      // The service's day may have ended, or go on past the phone's midnight.
      if (card.ymd !== localToday()) await load();
      if (!isSameMember()) return;
      if (store.get().card?.ymd !== card.ymd) return alerts.show(TITLE, DAY_IS_OVER);

      const has_self_hypothesis = !!answers.self_hypothesis;
      track('submit_started', { has_self_hypothesis, review_status: 'ready' });
      await sendEveningAnswers(userId, answers);
      if (!isSameMember()) return;
      // Raised before the load below, so a load already under way will not show the card from
      // before the save.
      writesAnswered += 1;
      // The progress tab counts the steps and averages the marks.
      void invalidateProgressSnapshot(userId);
      track('submit_succeeded', { has_self_hypothesis });
      await load();
      // The panel closes after the new card is in, so the form does not give way to the old one.
      if (isSameMember()) store.patch({ panel: null });
    });
  }

  async function submitFeedback(choice: FeedbackChoice, details?: FeedbackDetails) {
    const { card, feedbackSubmitting } = store.get();
    if (!card?.existing_review || feedbackSubmitting) return;
    await write({ feedbackSubmitting: choice }, async (isSameMember) => {
      const review = await sendDayReviewFeedback(userId, feedbackPatchForSelection(choice, details));
      if (!isSameMember()) return;
      writesAnswered += 1;
      // Read again, as the card may have been replaced while the rating was on its way.
      const { card: shown } = store.get();
      // An answer without a review leaves nothing to merge, so the card is fetched instead.
      if (!review) await load();
      else if (shown) showCard({ ...shown, existing_review: review });
      if (isSameMember()) {
        track('feedback_submitted', { feedback_accuracy: isAccuracy(choice) ? choice : 'none' });
      }
    });
  }

  async function refreshStoredReview() {
    const { card, refreshing } = store.get();
    const fingerprint = card?.review_freshness?.current_evidence_fingerprint;
    if (!card?.existing_review || !fingerprint || refreshing) return;
    // The fingerprint names the facts the member has seen, which lets the service refuse if they
    // have changed again.
    await write({ refreshing: true }, async (isSameMember) => {
      const rebuilt = await rebuildDayReview(userId, fingerprint).catch((error: unknown) => {
        const { status, code } = readRecord(error);
        // This one refusal becomes null and is handled below. Other errors go on to the wrapper,
        // which tells them.
        if (status === 409 && code === FACTS_CHANGED_AGAIN) return null;
        throw error;
      });
      if (!isSameMember()) return;
      if (!rebuilt) {
        // Fetches the new fingerprint, without which the next press would be refused as well.
        await load();
        if (!isSameMember()) return;
        return alerts.show(
          'Факты обновились ещё раз',
          'Карта проверила новую версию дня. Нажми «Пересобрать карту» ещё раз.',
        );
      }
      writesAnswered += 1;
      const { card: shown } = store.get();
      if (!rebuilt.review || !shown) return load();
      // Parts that the answer leaves out are kept from the shown card.
      showCard({
        ...shown,
        existing_review: rebuilt.review,
        evidence: rebuilt.evidence ?? shown.evidence,
        review_freshness: rebuilt.review_freshness ?? shown.review_freshness,
      });
      store.patch({ panel: null });
      // Brings the archive up to date in the background. The rebuilt card is already shown, so a
      // failure here needs no alert.
      void load().catch(() => {});
    });
  }

  function change(changes: Partial<DayReviewAnswers>) {
    // What is shown during a save is what is saved, and can't be corrected afterwards.
    if (store.get().submitting) return;
    store.patch({ answers: { ...store.get().answers, ...changes } });
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    open,
    refresh,
    submit,
    submitFeedback,
    refreshStoredReview,
    change,

    setNumberAnswer: (field: 'steps' | 'target_steps', text: string) => change({ [field]: typedSteps(text) }),

    // The event is sent along with the choice, before anything is saved, hence the explicit flag.
    pickHypothesis(self_hypothesis: SelfHypothesis) {
      change({ self_hypothesis });
      track('self_hypothesis_selected', { has_self_hypothesis: true, review_status: 'ready' });
    },

    openPanel(panel: EveningPanelId) {
      store.patch({ panel });
      // The facts open at the traces each time, whatever layer was chosen before.
      if (panel === 'facts') store.patch({ dossierLayer: 'traces' });
      if (panel === 'facts' || panel === 'why') track('dossier_opened', aboutReading());
    },

    closePanel: () => store.patch({ panel: null }),
    setDossierLayer: (dossierLayer: DossierLayer) => store.patch({ dossierLayer }),
    openArchiveDay: (ymd: string) => store.patch({ panel: 'history', activeYmd: ymd }),
    pickCluster: (activeClusterId: string | null) => store.patch({ activeClusterId }),
    pickPattern: (activePatternId: string | null) => store.patch({ activePatternId }),
  };
}
