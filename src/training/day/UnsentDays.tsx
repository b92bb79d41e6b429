import { router } from 'expo-router';
import { useState } from 'react';
import { formatDay } from '@/lib/localDay';
import { Notice } from '@/ui/Notice';
import { useOnFocus } from '@/ui/useOnFocus';
import type { ActivityDay } from './activityDay';
import { unsentDaysBefore } from './unsentDaysBefore';

/** Leads to earlier workouts: nothing else tells of them, and the plan has no way to those of a past week. */
export function UnsentDays({ day }: { day: ActivityDay }) {
  const [unsent, setUnsent] = useState<Awaited<ReturnType<typeof unsentDaysBefore>>>([]);
  useOnFocus(async () => setUnsent(await unsentDaysBefore(day)));

  return unsent.map(({ ymd, address }) => (
    <Notice
      key={ymd}
      kind="warning"
      icon="cloud-alert-outline"
      title="Подходы не отправлены"
      text={`${formatDay(ymd)} · ждут на телефоне`}
      action={{
        label: 'Открыть',
        onPress: () => router.push({ pathname: '/plan/activity-day', params: address }),
      }}
    />
  ));
}
