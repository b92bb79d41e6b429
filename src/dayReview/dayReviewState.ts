import { type DayReviewAnswers, EMPTY_ANSWERS } from './answers/eveningForm';
import type { FeedbackChoice } from './feedback/feedbackChoices';
import { type DayReviewArchive, EMPTY_ARCHIVE } from './records/dayReviewArchive';
import type { DayReviewCard } from './records/dayReviewCard';

export type EveningPanelId = 'answers' | 'why' | 'action' | 'facts' | 'history' | 'feedback';

/** The layers of the facts panel. */
export type DossierLayer = 'story' | 'break' | 'traces';

export interface DayReviewScreenState {
  /** Until the first load has ended, well or not. */
  loading: boolean;
  /** Why the last load brought no card, where that can be told. */
  failure: string;
  refreshingScreen: boolean;
  submitting: boolean;
  /** The reading is being rebuilt. */
  refreshing: boolean;
  feedbackSubmitting: FeedbackChoice | null;
  card: DayReviewCard | null;
  archive: DayReviewArchive;
  /** The form. What has been saved is in the card. */
  answers: DayReviewAnswers;
  panel: EveningPanelId | null;
  dossierLayer: DossierLayer;
  /** The day of the archive whose dossier is open. */
  activeYmd: string | null;
  activeClusterId: string | null;
  activePatternId: string | null;
}

export const INITIAL_STATE: DayReviewScreenState = {
  loading: true,
  failure: '',
  refreshingScreen: false,
  submitting: false,
  refreshing: false,
  feedbackSubmitting: null,
  card: null,
  archive: EMPTY_ARCHIVE,
  answers: EMPTY_ANSWERS,
  panel: null,
  dossierLayer: 'story',
  activeYmd: null,
  activeClusterId: null,
  activePatternId: null,
};
