import { appInfo } from '@/platform/appInfo';
import { crypto } from '@/platform/crypto';

let identity: Promise<string | null> | undefined;

/** A name for the phone that outlives a reinstall and gives nothing away. Null where there is no real phone. */
export function getAppDeviceIdentity(): Promise<string | null> {
  identity ??= hashDevice()
    .catch(() => null)
    .then((found) => {
      if (!found) identity = undefined;
      return found;
    });
  return identity;
}

async function hashDevice(): Promise<string | null> {
  const { applicationId, isSandbox } = appInfo.build();
  if (!appInfo.device().isPhysical || !applicationId || isSandbox) return null;
  const androidId = appInfo.androidId();
  if (!androidId.trim()) return null;
  return `appdevice_v1_android_${await crypto.sha256(`dorvak-device-v1|android|${applicationId}|${androidId}`)}`;
}
