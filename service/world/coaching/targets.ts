import { addDays, type LocalDay } from '@/lib/localDay';
import type { Macros } from '../foods/food';
import { memberPart, raisePersonalRevision, type Member } from '../member';
import { planSettingsOf } from '../plan/planSettings';
import { newRevision } from './links';
import { seededWard } from './people/wards';

interface Assignment {
  revision: number;
  effectiveDay: LocalDay;
  source: 'trainer' | 'self';
  /** Null: from that day on nothing is assigned. */
  daily: Macros | null;
}

/** Two steps since the coaching began: a little less food each time. */
function seededAssignments(member: Member): Assignment[] {
  const { role, planStartDay, profile, world } = member;
  const targets = planSettingsOf(profile)?.targets;
  const isCoached = role === 'ward' || seededWard(member)?.scopes.includes('food.assign');
  if (!isCoached || !planStartDay || !targets) return [];
  const later = addDays(world.firstDay, -6);
  const less = { ...targets, kcal: targets.kcal - 60, carbs: targets.carbs - 15 };
  return [
    { revision: newRevision(member), effectiveDay: planStartDay, source: 'trainer', daily: targets },
    { revision: newRevision(member), effectiveDay: later, source: 'trainer', daily: less },
  ];
}

/** In the order in which they were made. */
const assignmentsOf = memberPart('coachingTargets', seededAssignments);

export const targetRevisionOf = (member: Member) => assignmentsOf(member).at(-1)?.revision ?? 0;

/** Each holds until the next begins; of two for one day, the one made later. */
export function assignmentOn(member: Member, day: LocalDay) {
  const begun = assignmentsOf(member).filter(({ effectiveDay }) => effectiveDay <= day);
  const newest = begun.reduce<Assignment | undefined>(
    (found, each) => (found && found.effectiveDay > each.effectiveDay ? found : each),
    undefined,
  );
  return newest?.daily ? { ...newest, daily: newest.daily } : null;
}

export function assignTargets(member: Member, assignment: Omit<Assignment, 'revision'>): number {
  const revision = newRevision(member);
  assignmentsOf(member).push({ ...assignment, revision });
  raisePersonalRevision(member);
  return revision;
}

/** With the trainer go the targets: the member's own come back, if there were any. Past days keep theirs. */
export function endTrainerTargets(member: Member) {
  const today = member.world.clock.today();
  const assignments = assignmentsOf(member);
  if (!assignments.some(({ source }) => source === 'trainer')) return;
  const own = assignments.findLast(({ source }) => source === 'self');
  const begun = assignments.filter(({ source, effectiveDay }) => source === 'self' || effectiveDay <= today);
  assignments.splice(0, assignments.length, ...begun);
  assignTargets(member, { effectiveDay: today, source: 'self', daily: own?.daily ?? null });
}

/** As the plan carries them. */
export function manualTargetsPayload(member: Member, days: LocalDay[]) {
  const entries = days.flatMap((day) => {
    const assignment = assignmentOn(member, day);
    return assignment ? [[day, { source: assignment.source, daily: assignment.daily }] as const] : [];
  });
  if (entries.length === 0) return undefined;
  return { version: 1, user_id: member.userId, days: Object.fromEntries(entries) };
}
