/*
 * Joins the store of the day review to the room that shows it. `useDayReview` gives the state and
 * what follows from it; the screen chooses between loading, failure and the room, and fills the
 * room with answers, feedback, facts and history. Actions go straight to the methods of the store,
 * except for opening an archive day, which also has to scroll. Folds and scroll position are kept
 * in hooks here.
 */
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { Screen } from '@/ui/Screen';
import { useMemberTurn } from '@/ui/useMemberTurn';
import { EveningAnswers } from '../answers/EveningAnswers';
import { createDayReview } from '../createDayReview';
import { FeedbackCalibrationPanel } from '../feedback/FeedbackCalibrationPanel';
import { EveningRoom } from '../room/EveningRoom';
import { useDayReview } from '../useDayReview';
import { ArchiveHistory } from './ArchiveHistory';
import { TodaysFacts } from './TodaysFacts';
import { useDossierScroll } from './useDossierScroll';
import { useGate } from './useGate';

/**
 * Created once, when the module loads, so it outlives every mount of the screen. The changing key
 * below does not make a new one.
 */
const review = createDayReview();

/** The next member finds nothing open that the last one has left so. */
export function DayReviewScreen() {
  // A new key unmounts the whole component and mounts another, which is what brings both folds
  // back to their first state.
  return <MembersEvening key={useMemberTurn()} />;
}

function MembersEvening() {
  const { state, status, shownAnswers } = useDayReview(review);
  const { card, archive, panel, activeYmd } = state;
  // Both folds are held here, above the room, so they do not depend on whether the history panel
  // stays mounted.
  const explanation = useGate();
  const protocol = useGate();
  const { historyRef, scrollToDossier, onArchiveLayout, onDossierLayout } = useDossierScroll(activeYmd);

  function openArchiveDay(ymd: string) {
    // `panel` is the value from this render, so the scroll learns whether the history was open
    // before the tap. The facts and the history share this function, and a day can therefore be
    // picked from either place.
    scrollToDossier({ isHistoryOpen: panel === 'history' });
    review.openArchiveDay(ymd);
  }

  // Has to come before the test for a card: during the first load the card is missing too, and
  // that would be shown as a failure.
  if (state.loading) {
    return (
      <Screen>
        <Loading text="Собираю факты дня" />
      </Screen>
    );
  }
  // Without a card nobody knows whether the evening is open.
  if (!card) {
    return (
      <Screen title="Вечерняя карта">
        <LoadFailure text={state.failure} retrying={state.refreshingScreen} onRetry={review.refresh} />
      </Screen>
    );
  }
  // Later props win: `status` over `state`, and the named ones over both. That is why the room
  // gets `shownAnswers`, while the form below gets `state.answers`, the ones being edited. The
  // feedback panel needs all three: an unlocked evening, submitted answers and a narrative.
  return (
    <EveningRoom
      {...state}
      {...status}
      ymd={card.ymd}
      openHour={card.open_hour}
      answers={shownAnswers}
      archiveCount={archive.items.length}
      showHypothesis={status.asksOwnVersion}
      onRefreshReview={review.refreshStoredReview}
      onFeedback={review.submitFeedback}
      onOpen={review.openPanel}
      onClose={review.closePanel}
      onRefresh={review.refresh}
      historyRef={historyRef}
      answersContent={
        <EveningAnswers
          answers={state.answers}
          saved={status.savedAnswers}
          submitted={status.submitted}
          submitting={state.submitting}
          psychologyVariant={status.asksOwnVersion}
          suggestedTargetSteps={status.suggestedTargetSteps}
          onChange={review.change}
          onNumber={review.setNumberAnswer}
          onSubmit={review.submit}
          onHypothesis={review.pickHypothesis}
        />
      }
      feedbackContent={
        status.unlocked &&
        status.submitted &&
        status.narrative && (
          <FeedbackCalibrationPanel
            value={status.feedbackValue}
            feedback={status.feedback}
            submitting={state.feedbackSubmitting}
            profile={status.narrative.voice_profile}
            onPick={review.submitFeedback}
          />
        )
      }
      factsContent={
        <TodaysFacts
          narrative={status.narrative}
          evidence={status.evidence}
          archiveItems={archive.items}
          layer={state.dossierLayer}
          onLayer={review.setDossierLayer}
          onOpenDay={openArchiveDay}
        />
      }
      historyContent={
        <ArchiveHistory
          archive={archive}
          activeYmd={activeYmd}
          activeClusterId={state.activeClusterId}
          activePatternId={state.activePatternId}
          explanation={explanation}
          protocol={protocol}
          onPickCluster={review.pickCluster}
          onPickPattern={review.pickPattern}
          onOpenDay={openArchiveDay}
          onLayout={onArchiveLayout}
          onDossierLayout={onDossierLayout}
        />
      }
    />
  );
}
