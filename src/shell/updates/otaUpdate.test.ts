/*
 * Runs the boot check on the in-memory platform modules, one table row for each way it can end,
 * and compares both the returned result and the number of console.info calls.
 */
import { buildFacts } from '@/platform/appInfo.memory';
import { updates, updateServer } from '@/platform/updates.memory';
import { checkForOtaUpdateOnBoot, logOtaUpdateResult, type OtaUpdateResult } from './otaUpdate';

function failDownload() {
  updateServer.offered = 'm1';
  // Rejects with an object that has no message, so the result has to carry the fallback reason.
  jest.spyOn(updates, 'download').mockRejectedValue({});
}

// The id is trimmed on its way out: ' m1 ' is reported as 'm1', and an empty one as null, though
// the download still counts.
test.each<[OtaUpdateResult, boolean, () => unknown]>([
  [{ ok: true, status: 'skipped', reason: 'sandbox_client' }, false, () => (buildFacts.isSandbox = true)],
  [{ ok: true, status: 'skipped', reason: 'updates_disabled' }, false, () => (updateServer.enabled = false)],
  [{ ok: true, status: 'idle' }, false, () => {}],
  [{ ok: true, status: 'downloaded', manifest_id: 'm1' }, true, () => (updateServer.offered = ' m1 ')],
  [{ ok: true, status: 'downloaded', manifest_id: null }, true, () => (updateServer.offered = '')],
  [{ ok: false, status: 'failed', reason: 'ota_update_failed' }, true, failDownload],
])('the check can end in %j; worth a log line: %s', async (expected, isLogged, arrange) => {
  arrange();
  const result = await checkForOtaUpdateOnBoot();
  logOtaUpdateResult(result);

  expect(result).toEqual(expected);
  expect(console.info).toHaveBeenCalledTimes(isLogged ? 1 : 0);
});
