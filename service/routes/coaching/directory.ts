import { z } from 'zod';
import { Answer, refusal } from '../../frame/answer';
import { revision, text, wholeText } from '../../frame/fields';
import { openRoute, route, type Area } from '../../frame/route';
import { findMemberById, memberByEmail } from '../../world/accounts';
import {
  cardsOf,
  DIRECTORY_TERMS,
  DIRECTORY_TERMS_TEXT,
  findPhoto,
  listedCard,
  listedTrainers,
  ownsPhoto,
  publicCard,
  successesOf,
  type Success,
} from '../../world/coaching/directory/directory';
import {
  inquiriesOf,
  inquiriesWith,
  NO_REPLY,
  pendingFor,
  settleInquiry,
} from '../../world/coaching/directory/inquiries';
import { addUpload } from '../../world/coaching/directory/uploads';
import { linkInForce, newRevision, standingOf } from '../../world/coaching/links';
import { hasRudeWords } from '../../world/coaching/publicText';
import type { Member } from '../../world/member';
import { sendPush } from '../../world/pushes';
import { applyOnce, coachingRoutes, folded, requestId } from './coachingRoutes';

const TRAINERS_A_PAGE = 10;
const RESULTS_A_PAGE = 4;
const INQUIRIES_A_PAGE = 10;

const offset = wholeText(0, 10_000);
const photoId = text.nullable();
const channel = z.enum(['telegram', 'whatsapp']);
const common = { request_id: requestId, base_revision: revision };

const denied = () => refusal(403, 'coaching_access_denied');

function refuseBlocked(member: Member) {
  if (standingOf(member).isBlocked) throw denied();
}

const isActiveTrainer = (member: Member) => standingOf(member).trainerStatus === 'active';

/** A text that may not be empty has a least length of 1. */
function refuseUnfitText(...texts: [text: string, most: number, least?: number][]) {
  if (texts.some(([{ length }, most, least = 0]) => length < least || length > most)) {
    throw refusal(422, 'coaching_directory_text_invalid');
  }
}

function refuseUnfitForPublic(member: Member, texts: string[], photos: (string | null)[]) {
  if (hasRudeWords(...texts)) throw refusal(422, 'coaching_public_text_profanity');
  if (!photos.every((id) => id === null || ownsPhoto(member, id)))
    throw refusal(422, 'coaching_photo_invalid');
}

function refuseStale(sent: number, current = 0) {
  if (sent !== current) throw refusal(409, 'coaching_directory_revision_conflict');
}

function page<Item>(items: Item[], from: number, size: number) {
  const end = from + size;
  return { items: items.slice(from, end), next_offset: end < items.length ? end : null };
}

const readMine = route('GET /coaching/directory/mine', {}, ({ member, world }) => {
  const card = cardsOf(world).get(member.userId);
  const successes = successesOf(world).filter(({ authorId }) => authorId === member.userId);
  return {
    blocked: standingOf(member).isBlocked,
    trainer_active: isActiveTrainer(member),
    trainer_id: linkInForce(member)?.trainer.userId,
    profile: card ? { trainer_id: member.userId, ...card } : null,
    successes: successes.map(({ authorId: _, ...success }) => success),
    pending_inquiries: pendingFor(member),
    terms: DIRECTORY_TERMS_TEXT,
    terms_version: DIRECTORY_TERMS,
  };
});

type Trainer = ReturnType<typeof listedTrainers>[number];

/** Whoever has no rating yet comes last. */
const byRating = (a: Trainer, b: Trainer) =>
  (b.rating ?? 0) - (a.rating ?? 0) || b.review_count - a.review_count;
const byReviews = (a: Trainer, b: Trainer) => b.review_count - a.review_count || byRating(a, b);

const listTrainers = route(
  'GET /coaching/directory',
  {
    query: {
      offset,
      q: z.string(),
      sort: z.enum(['rating', 'reviews']),
      min_rating: z.enum(['0', '4']),
      with_reviews: z.enum(['true', 'false']),
    },
  },
  ({ member, world, query }) => {
    refuseBlocked(member);
    refuseUnfitText([query.q, 60]);
    const found = listedTrainers(world)
      .filter(({ display_name: name }) => folded(name).includes(folded(query.q.trim())))
      .filter(({ rating }) => (rating ?? 0) >= Number(query.min_rating))
      .filter(({ review_count: count }) => count > 0 || query.with_reviews === 'false')
      .sort(query.sort === 'rating' ? byRating : byReviews);
    return page(found, query.offset, TRAINERS_A_PAGE);
  },
);

const readTrainer = route(
  'GET /coaching/directory/trainer/:trainer_id',
  { params: { trainer_id: text }, query: { offset } },
  ({ member, world, params: { trainer_id: trainerId }, query }) => {
    refuseBlocked(member);
    const card = listedCard(world, trainerId);
    if (!card) throw refusal(404, 'coaching_trainer_not_found');
    const shown = successesOf(world)
      .filter((success) => success.trainer_id === trainerId && success.published)
      .map(({ authorId: _, trainer_id, revision: _revision, published, ...success }) => success);
    return {
      profile: publicCard(trainerId, card),
      successes: page(shown, query.offset, RESULTS_A_PAGE),
      terms: DIRECTORY_TERMS_TEXT,
    };
  },
);

const saveCard = route(
  'POST /coaching/directory/profile',
  {
    body: z.strictObject({
      ...common,
      display_name: z.string(),
      bio: z.string(),
      avatar_id: photoId,
      published: z.boolean(),
      terms_version: text,
    }),
  },
  ({ member, world, body }) =>
    applyOnce(member, body, () => {
      const { request_id: _, base_revision: base, terms_version: terms, ...card } = body;
      const texts = [card.display_name, card.bio];
      if (card.published) {
        refuseBlocked(member);
        if (!isActiveTrainer(member)) throw denied();
      }
      refuseStale(base, cardsOf(world).get(member.userId)?.revision);
      refuseUnfitText([card.display_name, 60, card.published ? 1 : 0], [card.bio, 1200]);
      if (card.published) {
        if (terms !== DIRECTORY_TERMS) throw refusal(409, 'coaching_directory_terms_changed');
        refuseUnfitForPublic(member, texts, [card.avatar_id]);
      }
      const saved = { ...card, revision: newRevision(member) };
      cardsOf(world).set(member.userId, saved);
      return { revision: saved.revision, replayed: false };
    }),
);

const saveSuccess = route(
  'POST /coaching/directory/success',
  {
    body: z.strictObject({
      ...common,
      publication_id: text,
      trainer_id: text,
      display_name: z.string(),
      title: z.string(),
      story: z.string(),
      before_photo_id: photoId,
      after_photo_id: photoId,
      published: z.boolean(),
      publication_consent: z.literal('public_success_v1'),
    }),
  },
  ({ member, world, body }) =>
    applyOnce(member, body, () => {
      const { request_id: _, base_revision: base, publication_consent: _consent, ...content } = body;
      const all = successesOf(world);
      const earlier = all.find(({ publication_id: id }) => id === content.publication_id);
      if (earlier && earlier.authorId !== member.userId) throw denied();
      if (content.published) {
        refuseBlocked(member);
        if (linkInForce(member)?.trainer.userId !== content.trainer_id) throw denied();
      }
      refuseStale(base, earlier?.revision);
      const least = content.published ? 1 : 0;
      const { display_name: name, title, story } = content;
      refuseUnfitText([name, 60, least], [title, 100, least], [story, 2000]);
      if (content.published) {
        refuseUnfitForPublic(member, [name, title, story], [content.before_photo_id, content.after_photo_id]);
      }
      const saved: Success = { ...content, authorId: member.userId, revision: newRevision(member) };
      if (earlier) Object.assign(earlier, saved);
      else all.unshift(saved);
      return { revision: saved.revision, replayed: false };
    }),
);

const upload = route(
  'POST /coaching/directory/media',
  { body: z.strictObject({ request_id: requestId, image_base64: z.string().max(4_000_000) }) },
  ({ member, body }) =>
    applyOnce(member, body, () => {
      refuseBlocked(member);
      return { media_id: addUpload(member, body.image_base64) };
    }),
);

const showPhoto = route(
  'GET /coaching/directory/media/:media_id',
  { params: { media_id: text } },
  ({ member, params }) => {
    const photo = findPhoto(member, params.media_id);
    if (!photo) throw refusal(404, 'coaching_photo_not_found');
    return new Answer(200, photo.bytes, { 'Content-Type': photo.type });
  },
);

const listInquiries = route(
  'GET /coaching/directory/inquiries',
  { query: { offset } },
  ({ member, query }) => ({
    ...page(inquiriesWith(member), query.offset, INQUIRIES_A_PAGE),
    pending_count: pendingFor(member),
  }),
);

const ask = route(
  'POST /coaching/directory/inquiries',
  {
    body: z.strictObject({
      ...common,
      inquiry_id: text,
      trainer_id: text,
      channel,
      contact: z.string(),
      message: z.string(),
      terms_version: z.literal(DIRECTORY_TERMS),
    }),
  },
  ({ member, world, body }) =>
    applyOnce(member, body, () => {
      refuseBlocked(member);
      const { inquiry_id, trainer_id: trainerId, contact, message } = body;
      const card = listedCard(world, trainerId);
      const trainer = findMemberById(world, trainerId);
      if (!card || !trainer || trainer === member) throw denied();
      const all = inquiriesOf(world);
      refuseStale(body.base_revision, all.find((each) => each.inquiry_id === inquiry_id)?.revision);
      const isWaiting = all.some(
        (each) =>
          each.author_id === member.userId && each.trainer_id === trainerId && each.status === 'pending',
      );
      if (isWaiting) throw refusal(409, 'coaching_inquiry_already_pending');
      refuseUnfitText([contact, 100, 1], [message, 1500]);
      const sent = newRevision(member);
      all.unshift({
        inquiry_id,
        revision: sent,
        created_at: world.clock.iso(),
        author_id: member.userId,
        trainer_id: trainerId,
        trainer_name: card.display_name,
        status: 'pending',
        channel: body.channel,
        contact,
        message,
        ...NO_REPLY,
      });
      sendPush(trainer, 'coaching.inquiry.received');
      return { revision: sent, replayed: false };
    }),
);

const reply = z.strictObject({
  message: z.string(),
  channel,
  contact: z.string(),
  include_code: z.boolean(),
});

const actionCommon = z.strictObject({ ...common, inquiry_id: text });

const act = route(
  'POST /coaching/directory/inquiries/action',
  {
    body: z.discriminatedUnion('action', [
      actionCommon.extend({ action: z.literal('accepted'), reply }),
      actionCommon.extend({ action: z.enum(['declined', 'cancelled']) }),
    ]),
  },
  ({ member, body }) =>
    applyOnce(member, body, () => {
      refuseBlocked(member);
      const inquiry = inquiriesWith(member).find(({ inquiry_id: id }) => id === body.inquiry_id);
      const side = body.action === 'cancelled' ? 'author_id' : 'trainer_id';
      if (inquiry?.[side] !== member.userId) throw denied();
      if (body.action === 'accepted') {
        if (!isActiveTrainer(member)) throw denied();
        refuseUnfitText([body.reply.message, 1500, 1], [body.reply.contact, 100, 1]);
      }
      if (inquiry.status === 'pending') refuseStale(body.base_revision, inquiry.revision);
      settleInquiry(member, inquiry, body.action, 'reply' in body ? body.reply : undefined);
      return { revision: inquiry.revision, replayed: false };
    }),
);

/** As if the trainer answered the newest open inquiry of that member. */
const answer = openRoute(
  'POST /__control/coaching/inquiry',
  {
    body: z.strictObject({
      trainer: text,
      author: text,
      action: z.enum(['accepted', 'declined']).default('accepted'),
      message: text.default('Возьмусь, начнём с пробной недели.'),
      include_code: z.boolean().default(true),
    }),
  },
  ({ world, body }) => {
    const trainer = memberByEmail(world, body.trainer);
    const author = memberByEmail(world, body.author);
    const inquiry = inquiriesWith(trainer).find(
      (each) => each.author_id === author.userId && each.status === 'pending',
    );
    if (!inquiry) throw refusal(404, 'coaching_inquiry_not_found');
    const { message, include_code } = body;
    const given = { message, include_code, channel: 'telegram' as const, contact: '@velmo_trainer' };
    settleInquiry(trainer, inquiry, body.action, body.action === 'accepted' ? given : undefined);
    return inquiry;
  },
);

export const coachingDirectoryArea: Area = {
  routes: coachingRoutes([
    readMine,
    listTrainers,
    readTrainer,
    saveCard,
    saveSuccess,
    upload,
    showPhoto,
    listInquiries,
    ask,
    act,
  ]),
  controls: [answer],
};
