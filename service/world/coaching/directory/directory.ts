/** What trainers and their wards have made public, and the photos in it. */
import type { Member } from '../../member';
import type { Picture } from '../../progress/bodyPhotos';
import { findMemberById } from '../../accounts';
import { EXTRAS, idOfExtra } from '../../extras';
import { worldPart, type World } from '../../world';
import { standingOf } from '../links';
import { TRAINERS } from '../people/trainers';
import { averageStars, shownReviews } from '../reviews';
import { figure, portrait } from './drawings';

export const DIRECTORY_TERMS = 'trainer_directory_v1';

export const DIRECTORY_TERMS_TEXT =
  'Карточку, результаты и фотографии видят все участники, вошедшие в приложение. Контакт из запроса видит только выбранный тренер. Публикацию можно снять в любой день. Об оплате и расписании тренер и участник договариваются сами.';

/**
 * `published` is one condition among several: `listedCard` also looks at the trainer's standing
 * before it shows the card.
 */
interface DirectoryCard {
  display_name: string;
  bio: string;
  avatar_id: string | null;
  revision: number;
  published: boolean;
}

const CARD_OF_TRAINER = {
  display_name: 'Дмитрий Гринёв',
  bio: 'Силовые тренировки для занятых людей: три раза в неделю, без лишнего. Начинаем с техники и сна, потом прибавляем вес.',
  avatar_id: 'portrait_trainer',
  published: true,
};

/** By the trainer's id. */
export const cardsOf = worldPart('directoryCards', ({ revisions }) => {
  const cards = new Map<string, DirectoryCard>();
  cards.set('usr_trainer', { ...CARD_OF_TRAINER, revision: revisions.start() });
  for (const trainer of TRAINERS) {
    cards.set(idOfExtra(trainer), {
      display_name: trainer.name,
      bio: trainer.bio,
      avatar_id: trainer.hasPortrait ? `portrait_${trainer.account}` : null,
      revision: revisions.start(),
      published: trainer.state !== 'hidden',
    });
  }
  return cards;
});

const mayBeListed = (trainer: Member) => {
  const { trainerStatus, isBlocked } = standingOf(trainer);
  return trainerStatus === 'active' && !isBlocked;
};

/** The card that everybody sees; none for a trainer who has taken it down or may not train. */
export function listedCard(world: World, trainerId: string): DirectoryCard | undefined {
  // The card must exist and be published, its trainer must still be a member, and their standing
  // must allow it. The card of a removed member thus stays in the map but is no longer listed.
  const card = cardsOf(world).get(trainerId);
  const trainer = card?.published && findMemberById(world, trainerId);
  return trainer && mayBeListed(trainer) ? card : undefined;
}

export const publicCard = (trainerId: string, { display_name, avatar_id, bio }: DirectoryCard) => ({
  trainer_id: trainerId,
  display_name,
  avatar_id,
  bio,
});

export function listedTrainers(world: World) {
  // An unlisted trainer becomes an empty array, which `flatMap` drops. The rating and the count
  // come from the same shown reviews, so they agree with each other.
  return [...cardsOf(world).keys()].flatMap((trainerId) => {
    const card = listedCard(world, trainerId);
    const reviews = card ? shownReviews(world, trainerId) : [];
    return card
      ? [{ ...publicCard(trainerId, card), rating: averageStars(reviews), review_count: reviews.length }]
      : [];
  });
}

export interface Success {
  publication_id: string;
  authorId: string;
  trainer_id: string;
  revision: number;
  published: boolean;
  display_name: string;
  title: string;
  story: string;
  before_photo_id: string | null;
  after_photo_id: string | null;
}

type SeededSuccess = [trainerId: string, name: string, title: string, story: string, hasPhotos: boolean];

/**
 * The place in this list is an identity: it becomes the number in the publication id and in the
 * photo ids, and the key in `AUTHORS`. An entry put in at the front would shift them all, and the
 * photos of the result at 0 would pass to another author.
 */
const SUCCESSES: SeededSuccess[] = [
  [
    'usr_trainer',
    'Вероника',
    'Минус 11 кг за восемь месяцев',
    'Начинала с десяти минут ходьбы. Самым трудным оказался не зал, а ужин. Сейчас приседаю с 50 кг и сплю без будильника.',
    true,
  ],
  ['usr_trainer', 'Степан', 'Первые десять подтягиваний', '', false],
  ['usr_trainer', 'Алла Р.', 'Спина не болит уже полгода', 'Упражнения занимают 25 минут.', false],
  ['usr_trainer', 'Денис', 'Жим 100 кг', 'Шёл к нему два года, с тренером хватило пяти месяцев.', true],
  ['usr_trainer', 'Оксана', 'Вернулась в форму после родов', '', true],
  ['usr_trainer', 'Геннадий', 'В 58 лет снова на лыжах', 'Колени сказали спасибо.', false],
  [
    'usr_trainer2',
    'Лена',
    'Минус два размера',
    'Вес почти не изменился, а джинсы пришлось купить новые.',
    true,
  ],
];

/**
 * Place 3 gives `before_3` and `after_3`. `drawnPhoto` and `ownerOfPhoto` split the id at the
 * underscore again, so its form must stay the same in all three.
 */
const photosOf = (at: number) => ({ before_photo_id: `before_${at}`, after_photo_id: `after_${at}` });
const NO_PHOTOS = { before_photo_id: null, after_photo_id: null };

/** By their place above; the others have since left the cooperative. */
const AUTHORS: Record<number, string> = { 0: 'usr_ward3', 3: 'usr_ward6', 4: 'usr_ward7' };

/** Newest first. */
export const successesOf = worldPart('directorySuccesses', ({ revisions }): Success[] =>
  SUCCESSES.map(([trainerId, name, title, story, hasPhotos], at) => ({
    publication_id: `success_${at}`,
    authorId: AUTHORS[at] ?? '',
    trainer_id: trainerId,
    revision: revisions.start(),
    published: true,
    display_name: name,
    title,
    story,
    ...(hasPhotos ? photosOf(at) : NO_PHOTOS),
  })),
);

interface Photo extends Picture {
  ownerId: string;
  takenOn: string;
}

/** Those that members have uploaded. */
export const uploadsOf = worldPart('directoryUploads', () => new Map<string, Photo>());

/**
 * The keys are the first halves of the photo ids, so `drawnPhoto` can look the number up directly.
 */
const GIRTH = { before: 1.4, after: 1.1 };

/** The seeded ones are drawn when somebody looks at them. */
function drawnPhoto(id: string): Uint8Array | undefined {
  // `before_3` becomes `figure(3, 1.4)`. An id of any other form falls through to undefined, and
  // `findPhoto` then turns to the uploads.
  const [kind = '', name = ''] = id.split('_');
  if (kind === 'before' || kind === 'after') return figure(Number(name), GIRTH[kind]);
  // An account outside `EXTRAS` is found at -1 and so gets portrait number 0, while the extras
  // start from 1.
  const at = EXTRAS.findIndex(({ account }) => account === name);
  return kind === 'portrait' ? portrait(at + 1, EXTRAS[at]?.gender === 'Ж') : undefined;
}

/** The seeded photos belong to those whose card or result has shown them from the start. */
function ownerOfPhoto(world: World, id: string): string | undefined {
  // `portrait_trainer` belongs to `usr_trainer`. `after_3` leads to `success_3` and from there to
  // its author, `usr_ward6`. For an uploaded photo the owner stored with it comes first.
  const [kind, name] = id.split('_');
  if (kind === 'portrait') return `usr_${name}`;
  const seeded = successesOf(world).find(({ publication_id: success }) => success === `success_${name}`);
  return uploadsOf(world).get(id)?.ownerId ?? seeded?.authorId;
}

export const ownsPhoto = ({ world, userId }: Member, id: string) => ownerOfPhoto(world, id) === userId;

/**
 * A photo is shown as the avatar of a listed card or as part of a published result. The result
 * needs a listed trainer too, so when a trainer takes the card down, the photos in their results
 * disappear for others along with it.
 */
const isShown = (world: World, id: string) =>
  [...cardsOf(world)].some(([trainer, card]) => card.avatar_id === id && listedCard(world, trainer)) ||
  successesOf(world).some(
    ({ published, trainer_id: trainer, before_photo_id: before, after_photo_id: after }) =>
      published && [before, after].includes(id) && listedCard(world, trainer),
  );

/** Its owner sees a photo at once, others while something published shows it. */
export function findPhoto(viewer: Member, id: string): Picture | undefined {
  // A photo that the viewer may not see gives the same undefined as one that does not exist, so
  // the result does not tell them apart.
  if (!ownsPhoto(viewer, id) && !isShown(viewer.world, id)) return undefined;
  const drawn = drawnPhoto(id);
  return drawn ? { type: 'image/png', bytes: drawn } : uploadsOf(viewer.world).get(id);
}
