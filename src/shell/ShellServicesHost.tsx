import { useEffect, useState } from 'react';
import { BackHandler, Modal } from 'react-native';
import { useSourceAttribution } from './attribution/useSourceAttribution';
import { InAppNotificationBanner } from './notices/InAppNotificationBanner';
import { CoachingNotificationRouting, OrderNotificationRouting } from './push/NotificationRouting';
import { runStartUpServices } from './startUpServices';
import { useJourney } from './useJourney';
import { AppUpdateNotice } from './version/AppUpdateNotice';
import { getAppVersionPolicyMode, type VersionPolicyResult } from './version/versionPolicy';

export interface ShellServicesProps {
  /** Whether start-up may run. The update checks and the push registration start afresh each time it may. */
  running: boolean;
}

export function ShellServicesHost({ running }: ShellServicesProps) {
  useJourney();
  useSourceAttribution();
  const [versionPolicy, setVersionPolicy] = useState<VersionPolicyResult | null>(null);
  useEffect(() => (running ? runStartUpServices(setVersionPolicy) : undefined), [running]);

  return (
    <>
      <CoachingNotificationRouting />
      <OrderNotificationRouting />
      <Overlays versionPolicy={versionPolicy} />
    </>
  );
}

function Overlays({ versionPolicy }: { versionPolicy: VersionPolicyResult | null }) {
  const overlays = (
    <>
      <AppUpdateNotice result={versionPolicy} />
      <InAppNotificationBanner />
    </>
  );
  if (getAppVersionPolicyMode(versionPolicy) !== 'force') return overlays;

  // Only a window of its own also covers an open sheet and keeps keyboard and screen reader out of the app.
  return (
    <Modal
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      aria-label="Требуется обновление"
      onRequestClose={() => BackHandler.exitApp()}
    >
      {overlays}
    </Modal>
  );
}
