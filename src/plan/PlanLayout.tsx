/*
 * Wraps the plan tab's whole screen stack in one shared coaching boundary.
 */
import { CoachingPlanBoundary } from '@/coaching/boundary/CoachingPlanBoundary';
import { MemberStack } from '@/ui/MemberStack';

export function PlanLayout() {
  return (
    <CoachingPlanBoundary>
      <MemberStack />
    </CoachingPlanBoundary>
  );
}
