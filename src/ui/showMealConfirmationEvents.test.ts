import { router } from 'expo-router';
import { parseJsonArrayParam, parseJsonObjectParam } from '@/lib/autoPlan/routeValues';
import type { LocalDay } from '@/lib/localDay';
import { readRecord } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import { disk } from '@/platform/keyValueStore.memory';
import { eatMeals, offerPatch } from '@testing/planOffers';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { showMealConfirmationEvents } from './showMealConfirmationEvents';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

const WEEK_READ = 'GET /family/nutrition/week-plan';
const TOMORROW = '2026-03-12' as LocalDay;
const ROOM = { event_type: 'secret_room_available' };
const NEXT_DAY = {
  event_type: 'next_day_inventory_planning_available',
  title: '',
  payload: { target_ymd: TOMORROW, week_index: 2, meal_slot: 'lunch', action_label: '' },
};

const push = jest.mocked(router.push);
/**
 * Pressing a button returns before its async work is done; this runs the timers and promises it
 * waits on.
 */
const settle = () => jest.advanceTimersByTimeAsync(5000);
const buttons = () => alerts.current()?.buttons.map(({ text }) => text);
const storedHandOffs = () =>
  [...disk.entries].filter(([key]) => key.startsWith('dorvak.autoPlanSnapshot.v1:'));

/**
 * Throws when the button is missing, so a test can't go on as if it had been pressed.
 */
function press(text: string) {
  const alert = alerts.current();
  const button = alert?.buttons.find((candidate) => candidate.text === text);
  if (!alert || !button) throw new Error(`No button "${text}"`);
  alerts.answer(alert, button);
}

function askForTomorrow(nextDayInventoryEvent: unknown = NEXT_DAY) {
  showMealConfirmationEvents({ nextDayInventoryEvent });
  press('Завтрашний завтрак');
}

// Alerts and the push mock outlive a single test, so both are cleared. The clock stands on the eve
// of TOMORROW.
beforeEach(() => {
  jest.useFakeTimers({ now: new Date('2026-03-11T18:00:00Z') });
  alerts.clear();
  push.mockClear();
});

test('both events make one alert, which also leads to the evening review', () => {
  showMealConfirmationEvents({ secretRoomEvent: ROOM, nextDayInventoryEvent: NEXT_DAY });
  expect(alerts.current()?.title).toBe('Сегодняшний рацион завершён');
  expect(buttons()).toEqual(['Позже', 'Итоги дня', 'Завтрашний завтрак']);

  press('Итоги дня');
  expect(push.mock.calls).toEqual([['/day-review']]);
  expect(alerts.current()).toBeNull();
});

// The first row drops an event of unknown type and keeps the other. The last passes a known type
// in the wrong field, so no alert appears and `buttons` gives undefined.
test.each([
  [{ secretRoomEvent: ROOM, nextDayInventoryEvent: { event_type: 'other' } }, ['Позже', 'Открыть']],
  [
    { nextDayInventoryEvent: { ...NEXT_DAY, payload: { action_label: 'На завтра' } } },
    ['Позже', 'На завтра'],
  ],
  [{ secretRoomEvent: NEXT_DAY, nextDayInventoryEvent: null }, undefined],
])('only events of the expected type are offered (%#)', (events, offered) => {
  showMealConfirmationEvents(events);
  expect(buttons()).toEqual(offered);
});

describe("tomorrow's family meal", () => {
  let service: TestService;

  async function closeToday() {
    await offerPatch(service, { who: 'family', kind: 'stock', ymd: TOMORROW });
    await eatMeals(service, ['breakfast', 'lunch', 'snack', 'dinner'], { who: 'family' });
  }

  beforeEach(async () => {
    service = startService();
    await signIn(service, 'family');
  });

  test('opens in the editor with its offer, from a route and a stored copy that agree', async () => {
    await closeToday();
    askForTomorrow();
    await settle();

    const { pathname, params } = readRecord(push.mock.lastCall?.[0]);
    const { snapshot_key, items_snapshot, remaining_day_hint } = readRecord(params);
    expect(pathname).toBe('/plan/auto-plan');
    expect(params).toMatchObject({ ymd: TOMORROW, day: '3', meal_slot: 'lunch', require_snapshot: '1' });
    expect(params).not.toHaveProperty('day_target_kcal');
    // The key ends in 13 digits, the length of a present-day time in milliseconds.
    expect(snapshot_key).toMatch(/^family-next-day:2026-03-12:3:lunch:\d{13}$/);
    expect(parseJsonArrayParam(items_snapshot)[0]).toHaveProperty('member_portions.length', 2);
    expect(parseJsonObjectParam(remaining_day_hint)).toMatchObject({
      meal_titles: ['Обед'],
      next_day_unlocked: true,
    });
    // Exactly one copy is on the disk, under the key the route carries and with the same items, so
    // the editor finds the same meal either way.
    expect(storedHandOffs().map(([key, text]) => [key, JSON.parse(text).items_snapshot])).toEqual([
      [`dorvak.autoPlanSnapshot.v1:${snapshot_key}`, parseJsonArrayParam(items_snapshot)],
    ]);
  });

  test('opens on a full disk too', async () => {
    await closeToday();
    // Set after closeToday, so the setup is unaffected. If the failed write were thrown on, the
    // catch would show an alert and nothing would be pushed.
    disk.before = ({ kind }) => (kind === 'set' ? Promise.reject(new Error('disk is full')) : undefined);
    askForTomorrow();
    await settle();
    expect(push).toHaveBeenCalledTimes(1);
    expect(alerts.current()).toBeNull();
  });

  // In order: an event without a date, which stops before the week is read; a day still closed, as
  // closeToday isn't called here; and a failed read. Status 0 sets no fault.
  test.each([
    ['Не удалось открыть завтра', { ...NEXT_DAY, payload: {} }, 0],
    ['Завтрашний рацион пока закрыт', NEXT_DAY, 0],
    ['Не удалось открыть завтрашний рацион', NEXT_DAY, 500],
  ])('stays shut with "%s"', async (title, event, status) => {
    if (status) service.fault(WEEK_READ, { status, times: 2 });
    askForTomorrow(event);
    await settle();
    expect(alerts.current()?.title).toBe(title);
    expect(push).not.toHaveBeenCalled();
  });

  test('is neither stored nor opened when the member signs out before the answer', async () => {
    await closeToday();
    const answer = service.hold(WEEK_READ, 'answer');
    askForTomorrow();
    // The sign-out has to fall between the request and its answer. By the time the request arrives
    // the member's identity has been noted, so the check after the answer sees the change.
    await answer.arrived;
    await signOut();
    answer.release();
    await settle();
    expect(storedHandOffs()).toEqual([]);
    expect(push).not.toHaveBeenCalled();
  });
});
