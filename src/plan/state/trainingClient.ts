import { ApiError, quoted } from '@/lib/api/apiError';
import { requestAnswer, requestJson } from '@/lib/api/requestJson';
import { dorvakDebugLogsEnabled, log } from '@/lib/log';
import type { JsonRecord } from '@/lib/read';

/** Week 0 begins today. A repeat changes nothing. */
export async function postPlanStart(userId: string, weekIndex: number): Promise<void> {
  const body = { user_id: userId, week_index: weekIndex };
  await requestJson('/training/start', { body, userId, refusal: quoted('TRAINING START') });
}

/** Marks the day's training as done. The member tells nothing about it, so length and effort are nominal. */
export async function postManualCompletion(day: {
  user_id: string;
  week_index: unknown;
  day_index: number;
  ymd: string;
}): Promise<JsonRecord> {
  const body = { ...day, duration_min: 30, source: 'manual', rpe_1_10: 7, note: 'ok' };
  log.info('TRAINING COMPLETE payload', dorvakDebugLogsEnabled() ? body : {});
  const answer = await requestAnswer('/training/complete', { body, userId: day.user_id });
  const { ok, status, text } = answer;
  log.info('TRAINING COMPLETE RESP', { status, ...(dorvakDebugLogsEnabled() && { text }) });
  if (!ok) throw new ApiError(answer, quoted('TRAINING COMPLETE')(answer));
  return answer.payload;
}
