import { log } from '@/lib/log';
import { appState } from '@/platform/appState';
import { registerMobilePushTokenOnBoot } from './push/pushRegistration';
import { checkForOtaUpdateOnBoot, logOtaUpdateResult } from './updates/otaUpdate';
import {
  checkAppVersionPolicyOnBoot,
  logAppVersionPolicyResult,
  type VersionPolicyResult,
} from './version/versionPolicy';

/** Right after a start the network, the push service or the session may each still be on its way. */
const PUSH_ATTEMPTS_AT_MS = [0, 3000, 10_000, 30_000];

/** Checks for updates and keeps the phone registered for push. Once stopped, it drops what is still to come. */
export function runStartUpServices(onVersionPolicy: (result: VersionPolicyResult) => void): () => void {
  let live = true;

  function whileLive<Result>(work: Promise<Result>, take: (result: Result) => void) {
    void work.then((result) => live && take(result));
  }

  whileLive(checkAppVersionPolicyOnBoot(), (result) => {
    onVersionPolicy(result);
    logAppVersionPolicyResult(result);
  });
  whileLive(checkForOtaUpdateOnBoot(), logOtaUpdateResult);

  const registerAndLog = () =>
    whileLive(registerMobilePushTokenOnBoot(), ({ ok, skipped, reason }) =>
      log.info('push registration result', { ok, skipped, reason }),
    );
  const timers = PUSH_ATTEMPTS_AT_MS.map((delayMs) => setTimeout(registerAndLog, delayMs));
  const stops = [
    appState.subscribe((active) => void (active && registerMobilePushTokenOnBoot())),
    appState.onConnectionBack(() => void registerMobilePushTokenOnBoot()),
  ];

  return () => {
    live = false;
    timers.forEach(clearTimeout);
    stops.forEach((stop) => stop());
  };
}
