/*
 * Gives a trainer one starting template for each entry of SESSIONS, with the loads of week 0. A
 * member in another role starts with an empty list.
 */
import { memberPart } from '../member';
import { newRevision } from './links';
import { seededSnapshot, SESSIONS, type ExerciseRow } from './workouts';

interface WorkoutTemplate {
  template_id: string;
  revision: number;
  title: string;
  snapshot: ExerciseRow[];
}

/** Newest first. */
export const templatesOf = memberPart('coachingTemplates', (member): WorkoutTemplate[] =>
  member.role === 'trainer'
    ? SESSIONS.map(({ title, rows }, at) => ({
        template_id: `template_${at}`,
        revision: newRevision(member),
        title,
        snapshot: seededSnapshot(member, rows, 0),
      }))
    : [],
);
