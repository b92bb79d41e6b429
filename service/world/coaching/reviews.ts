import { addDays } from '@/lib/localDay';
import { worldPart } from '../world';

export interface TrainerReview {
  trainerId: string;
  /** Null for former wards who have left the cooperative. */
  authorId: string | null;
  link_id: string;
  revision: number;
  stars: number;
  display_name: string;
  comment: string;
  withdrawn: boolean;
  createdAt: string;
}

const PAST: [daysAgo: number, name: string, stars: number, comment: string][] = [
  [20, 'Наталья', 5, 'Спокойно объясняет и отвечает в тот же день. Спина больше не болит.'],
  [48, 'Артём', 4, 'Хорошие тренировки, но вечером к нему трудно попасть.'],
  [75, 'Ирина П.', 5, ''],
];

export const reviewsOf = worldPart('trainerReviews', ({ firstDay, members, revisions }): TrainerReview[] => {
  const trainer = [...members.values()].find(({ role }) => role === 'trainer');
  if (!trainer) return [];
  return PAST.map(([daysAgo, name, stars, comment]) => ({
    trainerId: trainer.userId,
    authorId: null,
    link_id: `link_${daysAgo}`,
    revision: revisions.start(),
    stars,
    display_name: name,
    comment,
    withdrawn: false,
    createdAt: `${addDays(firstDay, -daysAgo)}T15:00:00.000Z`,
  }));
});
