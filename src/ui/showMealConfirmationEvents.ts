/*
 * Turns the events that come with a meal's confirmation into one alert, whose buttons lead to the
 * evening review or to tomorrow's family meal. The second path reads the week plan, picks the
 * meal, stores a snapshot and then opens the editor with matching route parameters. Whatever
 * stands in the way is shown as an alert from a single table of texts. The member's identity is
 * noted before the first request and compared again after each slow step.
 */
import { router } from 'expo-router';
import { createHandOff } from '@/lib/autoPlan/handOff';
import { nextDayMeal, readNextDayTarget } from '@/lib/autoPlan/nextDayHandOff';
import { writeAutoPlanSnapshotBestEffort } from '@/lib/autoPlan/snapshotCache';
import { clock } from '@/lib/clock';
import { getFamilyNutritionWeekPlan } from '@/lib/family/familyWeekClient';
import { errorFields, log } from '@/lib/log';
import { firstText, isRecord, readPath } from '@/lib/read';
import { ownIdentity } from '@/lib/session/authSession';
import { type AlertButton, alerts } from '@/platform/alerts';

/** The fields "secret_room_event" and "next_day_inventory_event" of the answer to a meal's confirmation. */
interface MealConfirmationEvents {
  secretRoomEvent?: unknown;
  nextDayInventoryEvent?: unknown;
}

/**
 * Each entry is a title and a text. The keys include the reasons `nextDayMeal` may return, so the
 * two must stay in step.
 */
const OBSTACLES = {
  no_date: ['Не удалось открыть завтра', 'Дата завтрашнего рациона пока не определилась.'],
  day_missing: ['Завтрашний рацион ещё готовится', 'Открой План немного позже и выбери завтрашний день.'],
  day_closed: ['Завтрашний рацион пока закрыт', 'Сначала нужно завершить все сегодняшние приёмы.'],
  no_meals: ['Завтрашний рацион ещё готовится', 'В завтрашнем дне пока нет приёмов пищи.'],
  failed: ['Не удалось открыть завтрашний рацион', 'Обнови План и попробуй ещё раз.'],
} as const;

const LATER: AlertButton = { text: 'Позже', style: 'cancel' };

const eventOfType = (event: unknown, type: string) =>
  isRecord(event) && event.event_type === type ? event : null;
const openDayReview = () => router.push('/day-review');
const showObstacle = (name: keyof typeof OBSTACLES) => alerts.show(OBSTACLES[name][0], OBSTACLES[name][1]);

/** At most one alert, for the editor and the ration builder alike. */
export function showMealConfirmationEvents({
  secretRoomEvent,
  nextDayInventoryEvent,
}: MealConfirmationEvents) {
  const room = eventOfType(secretRoomEvent, 'secret_room_available');
  const nextDay = eventOfType(nextDayInventoryEvent, 'next_day_inventory_planning_available');

  // The next-day event takes precedence: when both are present, the room becomes an extra button
  // instead of a second alert.
  if (nextDay) {
    alerts.show(
      firstText(nextDay.title, 'Сегодняшний рацион завершён'),
      firstText(nextDay.body, 'Теперь можно собрать завтрашние приёмы из доступных остатков продуктов.'),
      [
        LATER,
        ...(room ? [{ text: 'Итоги дня', onPress: openDayReview }] : []),
        {
          text: firstText(readPath(nextDay, 'payload.action_label'), 'Завтрашний завтрак'),
          onPress: () => void openNextDayFamilyAutoPlan(nextDay),
        },
      ],
    );
  } else if (room) {
    alerts.show(
      firstText(room.title, 'Секретная комната открыта'),
      firstText(room.body, 'Последний приём отмечен. Можно открыть вечернюю комнату.'),
      [LATER, { text: 'Открыть', onPress: openDayReview }],
    );
  }
}

async function openNextDayFamilyAutoPlan(event: unknown) {
  const target = readNextDayTarget(event);
  if (!target.ymd) return showObstacle('no_date');

  // Must be read before the request, or there would be nothing earlier to compare with.
  const userId = await ownIdentity();
  // A slow answer must neither store nor show one family's meals once the phone has changed hands.
  const hasMemberLeft = async () => (await ownIdentity()) !== userId;
  try {
    const week = await getFamilyNutritionWeekPlan({
      week_index: target.weekIndex,
      auto_week: 1,
      planner: 'v2',
    });
    if (await hasMemberLeft()) return;

    const meal = nextDayMeal(week, target);
    // A string is the name of an obstacle; anything else is the meal itself.
    if (typeof meal === 'string') return showObstacle(meal);

    const { key, snapshot, params } = createHandOff('family-next-day', meal, clock.now());
    // Stored before the route opens, since the parameters refer to the copy by its key.
    await writeAutoPlanSnapshotBestEffort(key, snapshot);
    // Writing takes time too, so the member may have changed since the check above.
    if (await hasMemberLeft()) return;
    router.push({ pathname: '/plan/auto-plan', params }, { withAnchor: true });
  } catch (error) {
    log.warn('next day hand-off failed', errorFields(error));
    showObstacle('failed');
  }
}
