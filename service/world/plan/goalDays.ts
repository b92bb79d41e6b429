import type { Exercise } from '../exercises/exercises';
import type { Session } from './sessions';

export type Sessions = Map<number, Session>;

export const movementsOf = (session?: Session) => (typeof session === 'object' ? session.movements : []);

/** The days whose session has the goal's movement anyway; failing that, the first one. */
export function goalDays(sessions: Sessions, exercise: Exercise): number[] {
  const days = [...sessions.keys()];
  const fitting = days.filter((day) => movementsOf(sessions.get(day)).includes(exercise.movement));
  return fitting.length > 0 ? fitting : days.slice(0, 1);
}
