import { type ReactNode, useState, useSyncExternalStore } from 'react';
import { coachingEnabled } from '@/lib/coaching/coachingEnabled';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Notice } from '@/ui/Notice';
import { useOnFocus } from '@/ui/useOnFocus';
import type { CoachingActivityEntry } from '../activity/activityCache';
import { EditorAction } from '../kit/EditorAction';
import { HeldPlace } from '../kit/HeldPlace';
import { coachingModeStore } from '../mode/coachingModeStore';
import { usePersonalView } from '../mode/personalView';
import { createActivity } from './createActivity';
import { NativeWorkoutReport } from './NativeWorkoutReport';

interface CoachingActivityProps {
  /** The signed-in member. */
  userId: string;
  /** As year-month-day. */
  day: string;
  /** The caller's own content, shown where coaching has none. */
  fallback: () => ReactNode;
  /** Set it where coaching doesn't apply to what is shown. */
  disabled?: boolean;
  /** It says that there is no workout, which has to be known first. */
  fallbackDenies?: boolean;
}

/** A day's coaching workouts, in place of the training that the caller would show. */
export function CoachingActivity({ disabled, ...activity }: CoachingActivityProps) {
  const isPersonal = usePersonalView();
  const { userId, day, fallback } = activity;
  if (isPersonal || !coachingEnabled || disabled || !userId) return fallback();
  return <ActiveActivity key={`${userId} ${day}`} {...activity} />;
}

function ActiveActivity({ userId, day, fallback, fallbackDenies }: CoachingActivityProps) {
  const [activity] = useState(() => createActivity(userId, day));
  useOnFocus(activity.focus, activity.blur);
  const { entry, failure, pending, isResending, outcome } = useSyncExternalStore(
    activity.subscribe,
    activity.get,
  );
  const isCoached = useSyncExternalStore(coachingModeStore.subscribe, () => isCoachedMember(userId));

  // A member whom nobody coaches trains by their own plan, whatever becomes of the request.
  const waitsForDay = !entry && (isCoached || fallbackDenies || activity.hasWorkouts());
  return (
    <HeldPlace isEmpty={!!waitsForDay && !failure}>
      {waitsForDay ? (
        <Card title="Активность">
          <AppText tone="muted" aria-live="polite">
            {failure || 'Загружаем тренировки…'}
          </AppText>
          {!!failure && <EditorAction label="Повторить" onPress={() => void activity.reload()} />}
        </Card>
      ) : (
        <>
          {pending && (
            <Notice
              kind="warning"
              text="Есть неподтверждённый отчёт. Повторите отправку."
              action={{
                label: 'Подтвердить отчёт',
                busy: isResending,
                onPress: () => void activity.resend(),
              }}
            />
          )}
          {!!outcome && <Notice text={outcome} />}
          {entry && (entry.trainerId || entry.detail.workouts.length > 0) ? (
            <Workouts entry={entry} activity={activity} />
          ) : (
            fallback()
          )}
        </>
      )}
    </HeldPlace>
  );
}

interface WorkoutsProps {
  entry: CoachingActivityEntry;
  activity: ReturnType<typeof createActivity>;
}

function Workouts({ entry: { trainerId, detail }, activity }: WorkoutsProps) {
  return (
    <>
      <AppText variant="heading" role="heading" aria-level={2}>
        {trainerId ? 'Тренировки тренера' : 'Мои тренировки'}
      </AppText>
      {detail.workouts.length === 0 && <AppText tone="muted">На этот день тренировка не назначена.</AppText>}
      {detail.workouts.map((workout) => (
        <NativeWorkoutReport
          key={workout.workout_id}
          workout={workout}
          onSaved={activity.applyReport}
          onOutdated={() => void activity.reloadOutdated(workout.workout_id)}
        />
      ))}
    </>
  );
}

function isCoachedMember(userId: string): boolean {
  const { owner, projection } = coachingModeStore.getSnapshot();
  return owner === userId && projection?.mode === 'coached';
}
