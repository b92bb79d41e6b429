/*
 * Shows a start page whose button reveals the device id as the guest's number.
 */
import { useEffect, useState } from 'react';
import { getOrCreateDeviceId } from '@/lib/profile/deviceId';
import { alerts } from '@/platform/alerts';
import { Button } from '@/ui/Button';
import { Screen } from '@/ui/Screen';

export default function EntryRoute() {
  const [guestId, setGuestId] = useState('');
  // Runs once per mount; void keeps the promise from being returned to React as a cleanup
  // function.
  useEffect(() => void getOrCreateDeviceId().then(setGuestId), []);
  // Nothing is drawn until the id has arrived.
  if (!guestId) return null;
  return (
    <Screen title="Velmolab" subtitle="Питание, тренировки и прогресс в одном плане">
      <Button label="Номер гостя" variant="secondary" onPress={() => alerts.show('Номер гостя', guestId)} />
    </Screen>
  );
}
