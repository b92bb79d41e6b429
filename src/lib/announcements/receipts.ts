/** What a member did with each notice, kept on the disk until the service has it. */
import { keyValueStore } from '@/platform/keyValueStore';
import { createSignal } from '@/platform/signal';
import { pathSegment } from '../api/pathSegment';
import { requestAnswer } from '../api/requestJson';
import { parseJson, readList, readRecord } from '../read';
import { createSerialQueue } from '../serialQueue';
import {
  type AuthHeaders,
  authHeadersOf,
  getAuthSession,
  ownIdentity,
  signedInUserId,
} from '../session/authSession';
import { completes, RECEIPT_EVENTS, type Announcement, type ReceiptEvent } from './announcement';

const KEY_PREFIX = 'velmo.announcement-receipts.v1:';
const MAX_QUEUED = 120;
const MAX_PER_PASS = 20;
const MAX_ID_LENGTH = 200;
const TIMEOUT_MS = 5000;

export interface AnnouncementReceipt {
  id: string;
  event: ReceiptEvent;
}

const writes = createSerialQueue();
const recorded = createSignal<AnnouncementReceipt>();

/** The same notice may stand elsewhere on the screen. */
export const onReceipt = recorded.listen;

const flushingUsers = new Set<string>();

const isSignedInAs = async (userId: string) => (await ownIdentity()) === userId;
const isSame = (a: AnnouncementReceipt, b: AnnouncementReceipt) => a.id === b.id && a.event === b.event;

function isReceipt(value: unknown): value is AnnouncementReceipt {
  const { id, event } = readRecord(value);
  const isNoticeId = typeof id === 'string' && id.startsWith('ntf_') && id.length <= MAX_ID_LENGTH;
  return isNoticeId && RECEIPT_EVENTS.some((known) => known === event);
}

/** Fails with the disk: a change built on an empty list would wipe out what is waiting. */
async function readQueue(userId: string): Promise<AnnouncementReceipt[]> {
  const stored = parseJson(await keyValueStore.get(KEY_PREFIX + userId));
  return readList(stored).filter(isReceipt).slice(-MAX_QUEUED);
}

function writeQueue(userId: string, queue: AnnouncementReceipt[]) {
  return keyValueStore.set(KEY_PREFIX + userId, JSON.stringify(queue));
}

export function pendingReceipts(userId: string): Promise<AnnouncementReceipt[]> {
  return readQueue(userId).catch(() => []);
}

export function pendingCompletion(notice: Announcement, receipts: AnnouncementReceipt[]): boolean {
  return receipts.some(({ id, event }) => id === notice.notification_id && completes(notice, event));
}

/** Does nothing unless that member is signed in. The message of the error for a full queue is meant for them. */
export async function recordReceipt(userId: string, notice: Announcement, event: ReceiptEvent) {
  const receipt = { id: notice.notification_id, event };
  if (!userId || !isReceipt(receipt)) return;

  await writes.run(async () => {
    if (!(await isSignedInAs(userId))) return;
    const queue = await readQueue(userId);
    if (queue.some((queued) => isSame(queued, receipt))) return;
    if (queue.length >= MAX_QUEUED) throw new Error('Сначала синхронизируйте уведомления с сетью.');
    await writeQueue(userId, [...queue, receipt]);
    recorded.emit(receipt);
  });
  void flushReceipts(userId);
}

/** One pass over the oldest receipts, which ends at the first one that does not get through. Never fails. */
export async function flushReceipts(userId: string): Promise<void> {
  if (!userId || flushingUsers.has(userId)) return;
  flushingUsers.add(userId);
  try {
    const session = await getAuthSession();
    if (signedInUserId(session) !== userId) return;
    for (const receipt of (await readQueue(userId)).slice(0, MAX_PER_PASS)) {
      if (!(await isSignedInAs(userId)) || !(await deliver(receipt, authHeadersOf(session)))) return;
      await unqueue(userId, receipt);
    }
  } catch {
    // The rest waits, in order, for the next pass.
  } finally {
    flushingUsers.delete(userId);
  }
}

async function deliver({ id, event }: AnnouncementReceipt, headers: AuthHeaders): Promise<boolean> {
  const path = `/membership/notifications/${pathSegment(id)}/receipt`;
  const { ok, status } = await requestAnswer(path, { body: { event }, headers, timeoutMs: TIMEOUT_MS });
  // A notice that is gone would otherwise block the queue for good.
  return ok || status === 404;
}

function unqueue(userId: string, delivered: AnnouncementReceipt) {
  return writes.run(async () => {
    // Read again: receipts may have been added during the request, or the account erased.
    const queue = await readQueue(userId);
    const rest = queue.filter((queued) => !isSame(queued, delivered));
    if (rest.length < queue.length) await writeQueue(userId, rest);
  });
}
