/** The coaching area's clients, each built once over the one way to the service. */
import { createDataClient } from '../clients/createDataClient';
import { createFeedbackClient } from '../clients/createFeedbackClient';
import { createFinanceClient } from '../clients/createFinanceClient';
import { createNutritionEditorClient } from '../clients/createNutritionEditorClient';
import { createScheduleClient } from '../clients/createScheduleClient';
import { createTrainerReviewClient } from '../clients/createTrainerReviewClient';
import { createWorkoutClient } from '../clients/createWorkoutClient';
import { createWorkspaceClient } from '../clients/createWorkspaceClient';
import { send } from './send';

export const coachingData = createDataClient(send);
export const coachingWorkouts = createWorkoutClient(send);
export const coachingWorkspace = createWorkspaceClient(send);
export const coachingFeedback = createFeedbackClient(send);
export const coachingNutrition = createNutritionEditorClient(send);
export const coachingFinance = createFinanceClient(send);
export const coachingReviews = createTrainerReviewClient(send);
export const coachingSchedule = createScheduleClient(send);
