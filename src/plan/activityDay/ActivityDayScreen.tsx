/*
 * Shows one day's workout, found through the values in the route's address. The day is looked for
 * first in the plan store, by date and then by index, and failing that in the payload carried by
 * the address. The screen subscribes to the store, so a plan that changes while it is open is
 * drawn again. When neither source yields a day, an empty state sends the member back to the plan.
 */
import { Fragment, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { type Address, addressDay, addressId, addressWholeNumber } from '@/lib/addressValues';
import { formatDay, readLocalDay } from '@/lib/localDay';
import { planDayIndex, planDayYmd, todayGetWeek } from '@/lib/plan/planDay';
import type { ActivityDayRouteParams } from '@/lib/plan/planRouteParams';
import { getPlanStoreState, subscribePlanStore } from '@/lib/planStore/planStore';
import { firstText, type JsonRecord, readRecord, readText } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Divider } from '@/ui/Divider';
import { EmptyState } from '@/ui/EmptyState';
import { goBack } from '@/ui/goBack';
import { Notice } from '@/ui/Notice';
import { Screen } from '@/ui/Screen';
import { space } from '@/ui/theme';
import { workoutSubtitleFromWorkout } from '../workout/workoutDuration';
import { getDayWorkoutItems, workoutItemMeta, workoutItemTitle } from '../workout/workoutItems';
import { readDayPayload } from './activityDayParams';

type DayAddress = Address<ActivityDayRouteParams>;

/**
 * Days are numbered from 0, so a week of seven ends at 6; this is the upper limit for an index
 * taken from the address.
 */
const LAST_DAY_INDEX = 6;

/** A day's workout, to be read. Recording its sets comes with the training area. */
export function ActivityDayScreen({ address }: { address: DayAddress }) {
  // The stored day wins over the payload, which was fixed when the link was made and may be older
  // than the plan.
  const day = useStoredDay(address) ?? readDayPayload(address.day_payload);
  // Without a day, the date in the address can still fill the subtitle above the empty state.
  const date = day ? readLocalDay(planDayYmd(day)) : addressDay(address.ymd);
  return (
    <Screen title="Активность" subtitle={date ? formatDay(date) : undefined} onBack={() => goBack('/plan')}>
      {day ? (
        <Workout day={day} />
      ) : (
        <EmptyState
          icon="dumbbell"
          title="Не удалось открыть этот день"
          text="Вернись в план и выбери его ещё раз."
        />
      )}
    </Screen>
  );
}

function useStoredDay({ user_id, ymd, day }: DayAddress): JsonRecord | undefined {
  const userId = addressId(user_id);
  // React compares snapshots by identity, so the store has to return the same state object until
  // something changes; a new object per call would make this render without end.
  const { plan } = useSyncExternalStore(
    (onChange) => subscribePlanStore({ userId }, onChange),
    () => getPlanStoreState({ userId }),
  );
  const days = todayGetWeek(plan);
  // The date is tried against the whole week before the index gets a turn. An address with an
  // unknown date and day 2 therefore opens the stored day whose index is 2, while a matching date
  // wins even if the index disagrees.
  const [date, index] = [addressDay(ymd), addressWholeNumber(day, LAST_DAY_INDEX)];
  return (
    days.find((stored) => planDayYmd(stored) === date) ??
    days.find((stored) => index !== null && planDayIndex(stored) === index)
  );
}

function Workout({ day }: { day: JsonRecord }) {
  const workout = readRecord(day.workout);
  const items = getDayWorkoutItems(day);
  // One note at most is shown: the day's strategy note goes before the workout's own notes.
  const note = firstText(day.training_strategy_note, workout.notes);
  return (
    <>
      <Card variant="instrument">
        <View style={styles.lines}>
          <AppText variant="heading" role="heading" aria-level={2}>
            {firstText(workout.title, workout.name, 'Тренинг')}
          </AppText>
          <AppText variant="small" tone="muted">
            {workoutSubtitleFromWorkout(workout, items)}
          </AppText>
        </View>
        {!!note && (
          <AppText variant="small" tone="soft">
            {note}
          </AppText>
        )}
        {items.map((item, position) => (
          <Fragment key={position}>
            <Divider />
            <Exercise item={item} />
          </Fragment>
        ))}
      </Card>
      {items.length > 0 && <Notice text="Отмечать подходы и следить за отдыхом здесь можно будет позже." />}
    </>
  );
}

function Exercise({ item }: { item: unknown }) {
  // Empty parts are dropped before joining, so an exercise with a target but no meta shows the
  // target alone, without a dangling separator.
  const details = [readText(readRecord(item).target), workoutItemMeta(item)].filter(Boolean).join(' · ');
  return (
    <View style={styles.lines}>
      <AppText variant="bodyStrong">{workoutItemTitle(item)}</AppText>
      {!!details && (
        <AppText variant="small" tone="muted">
          {details}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ lines: { gap: space.xxs } });
