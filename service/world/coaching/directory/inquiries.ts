/*
 * Holds the inquiries that members send to trainers, together with the trainers' answers. The list
 * starts from seeded rows, is narrowed per member by author or trainer id, and is changed in place
 * when an inquiry is settled. An inquiry leaves `pending` once and does not come back to it. The
 * contact details of both sides travel inside the inquiry itself.
 */
import { addDays } from '@/lib/localDay';
import { refusal } from '../../../frame/answer';
import { findMemberById } from '../../accounts';
import type { Member } from '../../member';
import { sendPush } from '../../pushes';
import { worldPart, type World } from '../../world';
import { newRevision, standingOf } from '../links';
import { cardsOf } from './directory';

type ContactChannel = 'telegram' | 'whatsapp';
type InquiryStatus = 'pending' | 'accepted' | 'declined' | 'cancelled';

/**
 * `include_code` decides whether `replyFields` copies the trainer's code into the inquiry or
 * leaves an empty string there.
 */
interface InquiryReply {
  message: string;
  channel: ContactChannel;
  contact: string;
  include_code: boolean;
}

/**
 * `channel` and `contact` belong to the author, the `reply_` fields to the trainer. `trainer_name`
 * is filled from the trainer's card when the list is seeded and does not follow later changes of
 * the card.
 */
interface Inquiry {
  inquiry_id: string;
  revision: number;
  created_at: string;
  author_id: string;
  trainer_id: string;
  trainer_name: string;
  status: InquiryStatus;
  channel: ContactChannel;
  contact: string;
  message: string;
  reply_message: string;
  reply_channel: ContactChannel | '';
  reply_contact: string;
  reply_code: string;
}

/**
 * Spread into an inquiry without an answer, so that the four reply fields are present as empty
 * strings instead of missing.
 */
export const NO_REPLY = { reply_message: '', reply_channel: '', reply_contact: '', reply_code: '' } as const;

/**
 * A row's index ends up in its id and in the hour of `created_at`: index 3, six days ago, becomes
 * `inquiry_3` at 13:20 UTC. Ten rows fill the hours 10 to 19; an eleventh would give a malformed
 * time.
 */
type Past = [
  daysAgo: number,
  author: string,
  trainer: string,
  status: InquiryStatus,
  channel: ContactChannel,
  contact: string,
  message: string,
  reply?: string,
];

/** "solo" has asked around; "trainer" has been asked. */
const PAST: Past[] = [
  [
    1,
    'solo',
    'trainer2',
    'accepted',
    'telegram',
    '@alexey_solo',
    'Хочу подтянуть технику приседа. Занимаюсь сам третий год.',
    'Возьмусь. Две тренировки в неделю, видео разбираю в тот же вечер. Первая неделя пробная.',
  ],
  [
    2,
    'solo',
    'trainer3',
    'accepted',
    'whatsapp',
    '+79000000101',
    'Нужна программа на силу.',
    'Готов обсудить. Тренируемся трижды в неделю.',
  ],
  [3, 'solo', 'trainer5', 'pending', 'telegram', '@alexey_solo', ''],
  [6, 'solo', 'trainer8', 'declined', 'telegram', '@alexey_solo', 'Хочу сбросить 5 кг к лету.'],
  [9, 'solo', 'trainer9', 'cancelled', 'telegram', '@alexey_solo', 'Есть ли место по утрам?'],
  [
    1,
    'trainer11',
    'trainer',
    'pending',
    'telegram',
    '@melnik_k',
    'Сам тренирую, но хочу посмотреть на себя со стороны. Возьмёте на два месяца?',
  ],
  [2, 'trainer7', 'trainer', 'pending', 'whatsapp', '+79000000112', ''],
  [
    5,
    'trainer13',
    'trainer',
    'accepted',
    'telegram',
    '@roshchin',
    'Жим стоит на месте полгода.',
    'Разберёмся. Пришлите видео трёх последних подходов.',
  ],
  [
    8,
    'trainer16',
    'trainer',
    'declined',
    'telegram',
    '@polina_z',
    'Можно ли заниматься только по воскресеньям?',
  ],
  [12, 'trainer19', 'trainer', 'cancelled', 'whatsapp', '+79000000124', 'Ищу тренера рядом с вокзалом.'],
];

/** Newest first. */
export const inquiriesOf = worldPart('directoryInquiries', (world): Inquiry[] =>
  PAST.map(([daysAgo, author, trainer, status, channel, contact, message, reply], at) => ({
    inquiry_id: `inquiry_${at}`,
    revision: world.revisions.start(),
    created_at: `${addDays(world.firstDay, -daysAgo)}T1${at}:20:00.000Z`,
    author_id: `usr_${author}`,
    trainer_id: `usr_${trainer}`,
    trainer_name: cardsOf(world).get(`usr_${trainer}`)?.display_name ?? '',
    status,
    channel,
    contact,
    message,
    ...(reply ? replyFields(world, `usr_${trainer}`, replyOf(trainer, reply)) : NO_REPLY),
  })).sort((a, b) => b.created_at.localeCompare(a.created_at)),
);

/**
 * Declared below its use, which works as long as the list is built after this module has loaded.
 */
const replyOf = (trainer: string, message: string): InquiryReply => ({
  message,
  channel: 'telegram',
  contact: `@${trainer}_velmo`,
  include_code: true,
});

/**
 * The code is copied at the moment of the answer, so a later change of the trainer's standing does
 * not reach inquiries already answered. If the trainer's account is not found, the code stays
 * empty and the rest of the reply is kept.
 */
function replyFields(world: World, trainerId: string, reply: InquiryReply) {
  const trainer = findMemberById(world, trainerId);
  return {
    reply_message: reply.message,
    reply_channel: reply.channel,
    reply_contact: reply.contact,
    reply_code: reply.include_code && trainer ? standingOf(trainer).code : '',
  };
}

export const inquiriesWith = ({ world, userId }: Member) =>
  inquiriesOf(world).filter((each) => each.author_id === userId || each.trainer_id === userId);

/** Those that wait for the member's answer as a trainer. */
export const pendingFor = ({ world, userId }: Member) =>
  inquiriesOf(world).filter((each) => each.trainer_id === userId && each.status === 'pending').length;

/** By the author when it is cancelled, otherwise by the trainer; a reply accepts it. */
export function settleInquiry(
  by: Member,
  inquiry: Inquiry,
  status: Exclude<InquiryStatus, 'pending'>,
  reply?: InquiryReply,
) {
  // This check precedes every write, so a second answer, or a cancellation after an answer, is
  // refused with 409 and changes nothing.
  if (inquiry.status !== 'pending') throw refusal(409, 'coaching_inquiry_already_resolved');
  Object.assign(inquiry, { status, revision: newRevision(by) });
  if (reply) Object.assign(inquiry, replyFields(by.world, inquiry.trainer_id, reply));
  // After a cancellation this is `false`, because the author need not be told of their own step.
  // It is also falsy when the author's account is not found, and then no push goes out.
  const author = status !== 'cancelled' && findMemberById(by.world, inquiry.author_id);
  if (author) sendPush(author, 'coaching.inquiry.answered');
}
