import type { LocalDay } from '@/lib/localDay';
import { baselineOf } from '../baseline';
import { raisePersonalRevision, type Member } from '../member';
import { weeklyReportsOf } from '../progress/weeklyReports';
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

/** Forgets the plan and all that was done in it, but not the weekly reports. The new one began that day, or not yet. */
export function replacePlan(member: Member, startDay: LocalDay | null) {
  // Seeded reports follow from the plan, so they are made while it is there.
  weeklyReportsOf(member);
  for (const part of [menusOf, trainingLogOf, trainingPatchesOf, weeklyCheckinsOf, baselineOf])
    part.forget(member);
  member.planStartDay = startDay;
  raisePersonalRevision(member);
}
