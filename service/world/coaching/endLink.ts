/*
 * Ends a link and withdraws what depended on it: later appointments, the ward's grants and the
 * trainer's targets. The link object is only marked with `endedAt`, not removed from the list.
 */
import { sendPush } from '../pushes';
import { grant, newRevision, raiseRole, type CoachingLink } from './links';
import { cancelLaterAppointments } from './schedule';
import { endTrainerTargets } from './targets';

/** Workouts and their results stay with the ward. */
export function endLink(link: CoachingLink) {
  const { trainer, ward } = link;
  cancelLaterAppointments(trainer, ward);
  Object.assign(link, { endedAt: ward.world.clock.iso(), revision: newRevision(ward) });
  grant(ward, []);
  endTrainerTargets(ward);
  for (const member of [trainer, ward]) raiseRole(member);
  sendPush(ward, 'coaching.relationship.ended');
}
