/*
 * Keeps the feedback on a ward's days as a map from day to a list of entries, each tied to a link.
 * A ward with a running link starts with the seeded entries; everybody else starts with an empty
 * map.
 */
import { addDays, type LocalDay } from '@/lib/localDay';
import { memberPart, type Member } from '../member';
import { linkOfWard, newRevision } from './links';

/**
 * The empty string is a value of its own: an entry with no reaction.
 */
export const REACTIONS = ['', 'well_done', 'strong', 'support', 'discuss', 'celebrate'] as const;

interface DayFeedback {
  link_id: string;
  reaction: (typeof REACTIONS)[number];
  comment: string;
  revision: number;
}

/** By days before the world began. Today is still open. */
const PAST: [daysAgo: number, reaction: DayFeedback['reaction'], comment: string][] = [
  [1, 'well_done', 'Белок в норме. Завтра вечером спина и плечи, выспись.'],
  [2, 'celebrate', 'Присед с новым весом, и техника не поплыла.'],
  [4, 'discuss', 'Торт в выходной не страшен, но давай решим, что делать с поздними ужинами.'],
  [7, 'support', 'Выздоравливай, тренировку перенесём. Пей больше воды.'],
  [9, 'strong', ''],
  [14, 'well_done', 'Хорошее начало: всё записано.'],
];

/** One entry of each link a day. */
export const feedbackOf = memberPart('coachingFeedback', (ward) => {
  const entries = new Map<LocalDay, DayFeedback[]>();
  const link = ward.role === 'ward' && linkOfWard(ward);
  if (!link) return entries;
  for (const [daysAgo, reaction, comment] of PAST) {
    const entry = { link_id: link.id, reaction, comment, revision: newRevision(ward) };
    entries.set(addDays(ward.world.firstDay, -daysAgo), [entry]);
  }
  return entries;
});

/**
 * The empty list for a day without feedback is not put into the map, so adding to it would store
 * nothing.
 */
export const feedbackOn = (ward: Member, day: LocalDay) => feedbackOf(ward).get(day) ?? [];
