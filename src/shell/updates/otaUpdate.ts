/*
 * Looks for a waiting update at start-up, downloads it and turns each ending, errors included,
 * into a result value that the logger grades by importance. The questions are asked in order and
 * the first "no" ends the check, so a download begins only once the other endings are ruled out.
 */
import { log } from '@/lib/log';
import { readRecord, readText } from '@/lib/read';
import { appInfo } from '@/platform/appInfo';
import { updates } from '@/platform/updates';

export type OtaUpdateResult =
  | { ok: true; status: 'skipped'; reason: 'sandbox_client' | 'updates_disabled' }
  | { ok: true; status: 'idle' }
  | { ok: true; status: 'downloaded'; manifest_id: string | null }
  | { ok: false; status: 'failed'; reason: string };

/** Downloads a waiting update for the next start; the running app goes on as it is. Never fails. */
export async function checkForOtaUpdateOnBoot(): Promise<OtaUpdateResult> {
  try {
    if (appInfo.build().isSandbox) return { ok: true, status: 'skipped', reason: 'sandbox_client' };
    if (!(await updates.isEnabled())) return { ok: true, status: 'skipped', reason: 'updates_disabled' };
    if (!(await updates.check())) return { ok: true, status: 'idle' };
    // The await has to stay inside the try: a promise returned bare would reject past the catch.
    return { ok: true, status: 'downloaded', manifest_id: readText(await updates.download()) || null };
  } catch (error) {
    return {
      ok: false,
      status: 'failed',
      reason: readText(readRecord(error).message) || 'ota_update_failed',
    };
  }
}

export function logOtaUpdateResult(result: OtaUpdateResult) {
  // Skipped and idle are the ordinary endings and go to debug.
  const isNews = result.status === 'downloaded' || result.status === 'failed';
  log[isNews ? 'info' : 'debug']('ota update check', result);
}
