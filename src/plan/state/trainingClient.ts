import { memberRequest } from '@/lib/api/memberRequest';
import { dorvakDebugLogsEnabled, log } from '@/lib/log';
import { readRecord, type JsonRecord } from '@/lib/read';

/** Week 0 begins today. A repeat changes nothing. */
export async function postPlanStart(userId: string, weekIndex: number): Promise<void> {
  const body = { user_id: userId, week_index: weekIndex };
  const response = await memberRequest('/training/start', { method: 'POST', body, userId });
  const { ok, status } = response;
  const text = await response.text();
  if (!ok) throw Object.assign(new Error(`TRAINING START ${status}: ${text}`), { status });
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
  const response = await memberRequest('/training/complete', { method: 'POST', body, userId: day.user_id });
  const { ok, status } = response;
  const text = await response.text();
  log.info('TRAINING COMPLETE RESP', { status, ...(dorvakDebugLogsEnabled() && { text }) });
  if (!ok) throw Object.assign(new Error(`TRAINING COMPLETE ${status}: ${text}`), { status });
  return readRecord(JSON.parse(text));
}
