import type { LocalDay } from '@/lib/localDay';
import { baselineOf } from '../baseline';
import { raisePersonalRevision, type Member } from '../member';
import { menusOf, settingsOf } from './planWeeks';
import { trainingPatchesOf } from './substitutions';
import { trainingLogOf } from './trainingLog';
import { weeklyCheckinsOf } from './weekTurn';

/** Week 0 begins today, with the menu that was shown before the start. A started plan stays as it is. */
export function startPlan(member: Member) {
  if (member.planStartDay) return;
  settingsOf(member);
  member.planStartDay = member.world.clock.today();
  raisePersonalRevision(member);
}

/** Forgets the plan and all that was done in it. The new one began on that day, or has not begun. */
export function replacePlan(member: Member, startDay: LocalDay | null) {
  for (const part of [menusOf, trainingLogOf, trainingPatchesOf, weeklyCheckinsOf, baselineOf])
    part.forget(member);
  member.planStartDay = startDay;
  raisePersonalRevision(member);
}
