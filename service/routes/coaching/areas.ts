/*
 * Gathers the areas of coaching, each made in its own module, into one list, so that whoever
 * registers routes can take them together.
 */
import type { Area } from '../../frame/route';
import { coachingControlsArea } from './controls';
import { coachingDiaryArea } from './diary';
import { coachingDirectoryArea } from './directory';
import { coachingFeedbackArea } from './feedback';
import { coachingExercisesArea } from './exercises';
import { coachingLeadersArea } from './leaders';
import { coachingPhotoReportsArea } from './photoReports';
import { coachingProgressArea } from './progress';
import { coachingRoleArea } from './role';
import { coachingReviewsArea } from './reviews';
import { coachingScheduleArea } from './schedule';
import { coachingShareArea } from './share';
import { coachingTermsArea } from './terms';
import { coachingWorkoutsArea } from './workouts';
import { coachingWorkspaceArea } from './workspace';

/**
 * An area is part of coaching only through its entry here, so a new one needs both the import and
 * a place in this list. An entry brings its routes along with the area's controls and description,
 * if it has them.
 */
export const coachingAreas: Area[] = [
  coachingRoleArea,
  coachingWorkspaceArea,
  coachingWorkoutsArea,
  coachingFeedbackArea,
  coachingDiaryArea,
  coachingProgressArea,
  coachingPhotoReportsArea,
  coachingTermsArea,
  coachingExercisesArea,
  coachingScheduleArea,
  coachingShareArea,
  coachingReviewsArea,
  coachingDirectoryArea,
  coachingLeadersArea,
  coachingControlsArea,
];
