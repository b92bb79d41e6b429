import type { Area } from '../../frame/route';
import { coachingControlsArea } from './controls';
import { coachingDiaryArea } from './diary';
import { coachingFeedbackArea } from './feedback';
import { coachingPhotoReportsArea } from './photoReports';
import { coachingProgressArea } from './progress';
import { coachingRoleArea } from './role';
import { coachingWorkoutsArea } from './workouts';
import { coachingWorkspaceArea } from './workspace';

export const coachingAreas: Area[] = [
  coachingRoleArea,
  coachingWorkspaceArea,
  coachingWorkoutsArea,
  coachingFeedbackArea,
  coachingDiaryArea,
  coachingProgressArea,
  coachingPhotoReportsArea,
  coachingControlsArea,
];
