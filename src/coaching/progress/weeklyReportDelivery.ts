import type { Answer } from '@/lib/api/readAnswer';
import { requestJson } from '@/lib/api/requestJson';
import { SECOND_MS } from '@/lib/clock';
import { getFullProfile } from '@/lib/profile/profileStore';
import { invalidateProgressSnapshot } from '@/lib/progress/progressSnapshotStore';
import { firstTextAt, isRecord, type JsonRecord } from '@/lib/read';
import { crypto } from '@/platform/crypto';
import { type BodyPhotos, briefAnalysisUpload, sendPhotoAnalysis } from '@/progress/photos/photoAnalysis';
import type { BodyValueName } from '../clients/records/wardProgress';
import { createCommandSlot } from '../commands/createCommandSlot';

export type ReportedBody = Record<BodyValueName, number>;

/** With photos, the values are those that went to their analysis. */
export type WeeklyReportCommand = { request_id: string } & (
  { values: ReportedBody } | { photo_date: string; photo_run_id: string }
);

const REQUEST_ID = /^[\da-f-]{36}$/i;
const RUN_DATE = /^\d{4}-\d{2}-\d{2}$/;
const RUN_ID = /^[\w-]{1,80}$/;

const matches = (pattern: RegExp, value: unknown) => typeof value === 'string' && pattern.test(value);

function isSound({ request_id, values, photo_date, photo_run_id }: JsonRecord): boolean {
  if (!matches(REQUEST_ID, request_id)) return false;
  if (values !== undefined) {
    return isRecord(values) && photo_date === undefined && photo_run_id === undefined;
  }
  return matches(RUN_DATE, photo_date) && matches(RUN_ID, photo_run_id);
}

/** Keeps one report of each member until the service has taken or refused it. Its photos are never sent twice. */
export const weeklyReportDelivery = (
  post: (command: WeeklyReportCommand, owner: string) => Promise<unknown>,
) =>
  createCommandSlot<WeeklyReportCommand, unknown>({
    key: 'coaching.weekly.pending.',
    isSound,
    finalStatuses: [400, 403, 409, 422],
    send: post,
    texts: {
      busy: 'Отчёт уже сохраняется.',
      wrongOwner: 'Аккаунт изменился. Откройте экран заново.',
      accountChanged: 'Аккаунт изменился. Откройте экран заново.',
      unreadable: 'Некорректный черновик отчёта.',
      saved: 'Недельный отчёт сохранён.',
    },
  });

const REFUSALS: Partial<Record<number, string>> = {
  409: 'Отчёт пока недоступен. Обновите историю.',
  422: 'Проверьте замеры, рост и возраст в профиле.',
};
const refusal = ({ status }: Answer) => REFUSALS[status] ?? 'Не удалось сохранить отчёт. Повторите отправку.';

async function postReport(command: WeeklyReportCommand, owner: string) {
  const request = { userId: owner, body: command, timeoutMs: 15 * SECOND_MS, refusal };
  const reply = await requestJson('/coaching/workspace/weekly-report', request);
  // The member's own progress counts the same reports.
  await invalidateProgressSnapshot(owner, 'weekly_checkin_saved');
  return reply;
}

export const deliverWeekly = weeklyReportDelivery(postReport);

/** Has the photos analysed first, if there are both: one alone tells the service nothing and stays on the phone. */
export async function uploadWeekly(
  owner: string,
  values: ReportedBody,
  { front, side }: BodyPhotos,
): Promise<WeeklyReportCommand> {
  if (!front || !side) return { request_id: crypto.randomUuid(), values };

  const profile = await getFullProfile();
  const { user_id, gender, age, height } = profile.basic;
  if (user_id !== owner || !gender || !age || !height) {
    throw new Error('В профиле должны быть заполнены пол, возраст и рост.');
  }
  const upload = briefAnalysisUpload(owner, profile, values);
  const request = { userId: owner, timeoutMs: 120 * SECOND_MS, refusal };
  const run = await sendPhotoAnalysis(upload, { front, side }, request);
  return {
    request_id: crypto.randomUuid(),
    photo_date: firstTextAt(run, 'date', 'info.date').slice(0, 10),
    photo_run_id: firstTextAt(run, 'run_id', 'info.run_id'),
  };
}
