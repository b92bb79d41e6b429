import { router } from 'expo-router';
import { useEffect } from 'react';
import { Card } from '@/ui/Card';
import { Loading } from '@/ui/Loading';
import { Screen } from '@/ui/Screen';

/** Links to a single day's screen are still about; the day now opens on the tab itself. */
export function PlanDayScreen() {
  // A `replace` would put a second plan tab on top of the one that always lies beneath.
  useEffect(() => router.dismissTo('/(tabs)/plan'), []);

  return (
    <Screen>
      <Card>
        <Loading text="Открываю новый экран плана…" />
      </Card>
    </Screen>
  );
}
