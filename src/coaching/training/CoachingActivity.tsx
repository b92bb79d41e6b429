import { type ReactNode, useState, useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { coachingEnabled } from '@/lib/coaching/coachingEnabled';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Notice } from '@/ui/Notice';
import { RefreshFailure } from '@/ui/RefreshFailure';
import { useOnFocus } from '@/ui/useOnFocus';
import type { CoachingActivityEntry } from '../activity/activityCache';
import type { CoachingWorkout } from '../clients/records/coachingWorkout';
import { EditorAction } from '../kit/EditorAction';
import { editorStyle } from '../kit/editorStyle';
import { useOnPageRefresh } from '../kit/useDayCard';
import { coachingModeStore } from '../mode/coachingModeStore';
import { usePersonalView } from '../mode/personalView';
import { useWaiting } from '../commands/useQueuedCommand';
import { createActivity } from './createActivity';
import { NativeWorkoutReport } from './NativeWorkoutReport';
import { nativeReportDelivery } from './reportDelivery';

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
  useOnPageRefresh(activity.reload);
  const { entry, failure, isResending, outcome } = useSyncExternalStore(activity.subscribe, activity.get);
  const pending = useWaiting(userId, nativeReportDelivery);
  const isCoached = useSyncExternalStore(coachingModeStore.subscribe, () => isCoachedMember(userId));

  const workouts = entry ? workoutsOf(entry, userId) : [];
  // A member whom nobody coaches trains by their own plan, whatever becomes of the request.
  const waitsForDay = !entry && (isCoached || fallbackDenies);
  return (
    <View style={editorStyle.section}>
      {waitsForDay ? (
        <Card title="Активность">
          <AppText tone="muted" aria-live="polite">
            {failure || 'Загружаем тренировки…'}
          </AppText>
          {!!failure && <EditorAction label="Повторить" onPress={() => void activity.reload()} />}
        </Card>
      ) : (
        <>
          {entry && (entry.trainerId || workouts.length > 0) ? (
            <Workouts
              isCoached={!!entry.trainerId}
              workouts={workouts}
              isResending={isResending}
              activity={activity}
            />
          ) : (
            fallback()
          )}
          {/* Last, because these may come at any time, with a finger already over the next set. */}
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
          {entry && !!failure && <RefreshFailure text={failure} onRetry={() => void activity.reload()} />}
        </>
      )}
    </View>
  );
}

/** What a trainer had planned whose coaching isn't in force is history at most, and the member's own plan goes before. */
const workoutsOf = ({ trainerId, detail: { workouts } }: CoachingActivityEntry, userId: string) =>
  workouts.filter(({ author_id, report }) => trainerId || author_id === userId || report);

interface WorkoutsProps {
  isCoached: boolean;
  workouts: CoachingWorkout[];
  isResending: boolean;
  activity: ReturnType<typeof createActivity>;
}

function Workouts({ isCoached, workouts, isResending, activity }: WorkoutsProps) {
  return (
    <>
      <AppText variant="heading" role="heading" aria-level={2}>
        {isCoached ? 'Тренировки тренера' : 'Мои тренировки'}
      </AppText>
      {workouts.length === 0 && <AppText tone="muted">На этот день тренировка не назначена.</AppText>}
      {workouts.map((workout) => (
        <NativeWorkoutReport
          key={workout.workout_id}
          workout={workout}
          isResending={isResending}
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
