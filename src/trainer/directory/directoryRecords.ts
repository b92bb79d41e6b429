/*
 * Defines the directory's records and reads them from the service's JSON. Small readers for ids,
 * counts, cards and pages are put together into one reader per answer, so a field is treated alike
 * wherever it occurs. withPublished() uses the same readers on a change that was just confirmed,
 * which lets the screen show it before the next load. Nothing here keeps state: each function
 * returns a value and leaves its input as it was.
 */
import { readRevision } from '@/coaching/clients/records/figures';
import {
  type JsonRecord,
  readLenientNumber,
  readRecord,
  readRecords,
  readText,
  readTextFields,
  readWholeNumber,
} from '@/lib/read';

/** A trainer's public card. */
export interface DirectoryProfile {
  trainer_id: string;
  display_name: string;
  bio: string;
  avatar_id: string | null;
  revision: number;
  published: boolean;
}

/** A ward's result that anybody may see. */
export interface DirectorySuccess {
  publication_id: string;
  trainer_id: string;
  revision: number;
  display_name: string;
  title: string;
  story: string;
  before_photo_id: string | null;
  after_photo_id: string | null;
  published: boolean;
}

/** What the member has in the directory. */
export interface DirectoryMine {
  blocked: boolean;
  trainer_active: boolean;
  /** The member's own trainer, empty without one. */
  trainer_id: string;
  profile: DirectoryProfile | null;
  /** Those that wait for the member's answer. */
  pending_inquiries: number;
  successes: DirectorySuccess[];
  terms: string;
  terms_version: string;
}

export interface DirectoryTrainerCard {
  trainer_id: string;
  display_name: string;
  avatar_id: string | null;
  rating: number | null;
  review_count: number;
  bio: string;
}

interface Page<Item> {
  items: Item[];
  /** Null on the last page. */
  next_offset: number | null;
}

export type DirectoryPage = Page<DirectoryTrainerCard>;

export interface DirectoryTrainerPage {
  profile: Pick<DirectoryProfile, 'trainer_id' | 'display_name' | 'bio' | 'avatar_id'>;
  successes: Page<DirectorySuccess>;
  terms: string;
}

export type ContactChannel = 'telegram' | 'whatsapp';

export const inquiryLabels = {
  pending: 'Ожидает ответа',
  accepted: 'Принят',
  declined: 'Отклонён',
  cancelled: 'Отменён',
};

type InquiryStatus = keyof typeof inquiryLabels;

/** The fields of the reply are empty until the trainer has written one. */
export interface DirectoryInquiry {
  inquiry_id: string;
  revision: number;
  author_id: string;
  trainer_id: string;
  trainer_name: string;
  /** One that this version doesn't know is a text of the service's. */
  status: InquiryStatus | string;
  created_at: string;
  channel: string;
  contact: string;
  message: string;
  reply_message: string;
  reply_channel: string;
  reply_contact: string;
  reply_code: string;
}

export interface InquiryPage extends Page<DirectoryInquiry> {
  pending_count: number;
}

export const EMPTY_PAGE: DirectoryPage = { items: [], next_offset: null };

/**
 * Either field is enough, as a trainer may answer with a message alone or a contact alone.
 */
export const hasReply = ({ reply_message, reply_contact }: DirectoryInquiry) =>
  !!(reply_message || reply_contact);

/**
 * 'pending' becomes its label; a status without a label is shown as the service wrote it.
 */
export const statusLabel = ({ status }: DirectoryInquiry): string =>
  status in inquiryLabels ? inquiryLabels[status as InquiryStatus] : status;

export const channelName = (channel: string) => (channel === 'telegram' ? 'Telegram' : 'WhatsApp');

/**
 * An empty id becomes null, so null is the one sign of a missing photo.
 */
const readId = (value: unknown) => readText(value) || null;
const readCount = (value: unknown) => readWholeNumber(value) ?? 0;

/**
 * next_offset gets no fallback of 0, unlike the counts: null ends the list, whereas 0 would lead
 * back to the first page.
 */
function readPage<Item>(value: unknown, readItem: (item: JsonRecord) => Item): Page<Item> {
  const { items, next_offset } = readRecord(value);
  return { items: readRecords(items).map(readItem), next_offset: readWholeNumber(next_offset) };
}

const readCard = (card: JsonRecord) => ({
  ...readTextFields(card, 'trainer_id', 'display_name', 'bio'),
  avatar_id: readId(card.avatar_id),
});

/**
 * Published takes a literal true. A missing field or the text 'true' leaves the card unpublished.
 */
const readProfile = (card: JsonRecord): DirectoryProfile => ({
  ...readCard(card),
  revision: readRevision(card.revision),
  published: card.published === true,
});

const readSuccess = (success: JsonRecord): DirectorySuccess => ({
  ...readTextFields(success, 'publication_id', 'trainer_id', 'display_name', 'title', 'story'),
  revision: readRevision(success.revision),
  before_photo_id: readId(success.before_photo_id),
  after_photo_id: readId(success.after_photo_id),
  published: success.published === true,
});

/**
 * A missing profile stays null and isn't read into a card, because the profile form takes null as
 * a first card, with empty fields and revision 0.
 */
export function readMine(mine: JsonRecord): DirectoryMine {
  return {
    ...readTextFields(mine, 'trainer_id', 'terms', 'terms_version'),
    blocked: mine.blocked === true,
    trainer_active: mine.trainer_active === true,
    profile: mine.profile ? readProfile(readRecord(mine.profile)) : null,
    pending_inquiries: readCount(mine.pending_inquiries),
    successes: readRecords(mine.successes).map(readSuccess),
  };
}

/** What the member has after the service has taken their card or result, as it was sent. */
export function withPublished(
  mine: DirectoryMine,
  owner: string,
  path: string,
  sent: JsonRecord,
): DirectoryMine {
  // The body that was sent names no trainer, so the owner's id is added. Fields that belong to the
  // request, such as request_id, are left behind because the reader picks out what a card has.
  if (path === '/profile') return { ...mine, profile: readProfile({ ...sent, trainer_id: owner }) };
  // An inquiry changes neither card nor results, so the same object comes back.
  if (path !== '/success') return mine;
  const success = readSuccess(sent);
  const isIt = ({ publication_id: id }: DirectorySuccess) => id === success.publication_id;
  // A known result is replaced where it stands and a new one goes first: with A and B there,
  // sending B again gives A, B, and sending C gives C, A, B.
  const successes = mine.successes.some(isIt)
    ? mine.successes.map((each) => (isIt(each) ? success : each))
    : [success, ...mine.successes];
  return { ...mine, successes };
}

/**
 * The rating may stay null, which keeps a trainer without one apart from a trainer rated 0. A
 * missing review count does become 0.
 */
export const readTrainers = (page: JsonRecord): DirectoryPage =>
  readPage(page, (card) => ({
    ...readCard(card),
    rating: readLenientNumber(card.rating),
    review_count: readCount(card.review_count),
  }));

/**
 * Goes through readCard and not readProfile, so the page of a trainer carries no revision or
 * published flag.
 */
export const readTrainerPage = (page: JsonRecord): DirectoryTrainerPage => ({
  profile: readCard(readRecord(page.profile)),
  successes: readPage(page.successes, readSuccess),
  terms: readText(page.terms),
});

/**
 * The status is taken as plain text and not checked against inquiryLabels, which leaves unknown
 * ones to statusLabel(). pending_count comes from the answer itself, as the items are just one
 * page and counting them could fall short.
 */
export const readInquiries = (page: JsonRecord): InquiryPage => ({
  ...readPage(page, (inquiry) => ({
    ...readTextFields(
      inquiry,
      'inquiry_id',
      'author_id',
      'trainer_id',
      'trainer_name',
      'status',
      'created_at',
      'channel',
      'contact',
      'message',
      'reply_message',
      'reply_channel',
      'reply_contact',
      'reply_code',
    ),
    revision: readRevision(inquiry.revision),
  })),
  pending_count: readCount(page.pending_count),
});
