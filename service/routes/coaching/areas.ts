import type { Area } from '../../frame/route';
import { coachingControlsArea } from './controls';
import { coachingRoleArea } from './role';
import { coachingWorkoutsArea } from './workouts';
import { coachingWorkspaceArea } from './workspace';

export const coachingAreas: Area[] = [
  coachingRoleArea,
  coachingWorkspaceArea,
  coachingWorkoutsArea,
  coachingControlsArea,
];
