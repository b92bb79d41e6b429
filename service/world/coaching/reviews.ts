/*
 * Seeds reviews for the trainers and picks out those to show, with their average. One flat list
 * holds the reviews of all trainers; shownReviews filters it by trainer and sorts the filtered
 * copy, so the shared list keeps its order. ISO times of one format sort correctly as text.
 */
import { addDays } from '@/lib/localDay';
import { idOfExtra } from '../extras';
import { worldPart, type World } from '../world';
import { TRAINERS } from './people/trainers';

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

type Past = [daysAgo: number, name: string, stars: number, comment: string];

const REVIEWS_OF_TRAINER: Past[] = [
  [20, 'Наталья', 5, 'Спокойно объясняет и отвечает в тот же день. Спина больше не болит.'],
  [48, 'Артём', 4, 'Хорошие тренировки, но вечером к нему трудно попасть.'],
  [75, 'Ирина П.', 5, ''],
];

const NAMES = ['Мария', 'Олег', 'Света К.', 'Павел', 'Екатерина', 'Иван', 'Таня', 'Руслан', 'Юля'];
/**
 * A digit without a list here gets an empty comment.
 */
const COMMENTS: Record<number, string[]> = {
  5: [
    'Впервые не бросила через месяц.',
    '',
    'Всё по делу, техника разобрана до мелочей.',
    'Минус 6 кг, и я ем хлеб.',
  ],
  4: ['Результат есть. Хотелось бы быстрее получать ответы.', ''],
  3: ['Тренировки однообразные, но посильные.'],
  2: ['Отвечал раз в неделю.'],
};

/**
 * Makes one review from each digit, nine days apart and starting four days back. For "54", the
 * first has 5 stars, NAMES[2] and day 4; the second has 4 stars, NAMES[3] and day 13. Its comment
 * is the second one for 4 stars, since the place in the string picks the comment.
 */
function reviewsOfOther(stars: string): Past[] {
  return [...stars].map((digit, at) => {
    const comments = COMMENTS[Number(digit)] ?? [''];
    const name = NAMES[(at + stars.length) % NAMES.length] ?? '';
    return [4 + 9 * at, name, Number(digit), comments[at % comments.length] ?? ''];
  });
}

export const reviewsOf = worldPart('trainerReviews', ({ firstDay, revisions }): TrainerReview[] => {
  const others = TRAINERS.map((trainer) => [idOfExtra(trainer), reviewsOfOther(trainer.stars)] as const);
  return [['usr_trainer', REVIEWS_OF_TRAINER] as const, ...others].flatMap(([trainerId, past]) =>
    past.map(([daysAgo, name, stars, comment]) => ({
      trainerId,
      authorId: null,
      link_id: `link_${daysAgo}`,
      revision: revisions.start(),
      stars,
      display_name: name,
      comment,
      withdrawn: false,
      createdAt: `${addDays(firstDay, -daysAgo)}T15:00:00.000Z`,
    })),
  );
});

/** Newest first. */
export const shownReviews = (world: World, trainerId: string) =>
  reviewsOf(world)
    .filter((review) => review.trainerId === trainerId && !review.withdrawn)
    .sort((a, b) => b.createdAt.localeCompare(a.createdAt));

/** Null while there is no review. */
export function averageStars(reviews: TrainerReview[]): number | null {
  const sum = reviews.reduce((total, { stars }) => total + stars, 0);
  // Stars of 5, 4 and 5 give 14 / 3, about 4.67; no rounding is done here.
  return reviews.length > 0 ? sum / reviews.length : null;
}
