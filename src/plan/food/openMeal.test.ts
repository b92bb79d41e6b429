import { router } from 'expo-router';
import { parseJsonArrayParam, snapshotCacheParam } from '@/lib/autoPlan/routeValues';
import { readRecord } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import { disk } from '@/platform/keyValueStore.memory';
import { foodWindowOf } from './foodWindow';
import { dayOf, food, meal, optionsWith, YMD } from './foodWindow.fixture';
import { openAutoPlan, openRationBuilder } from './openMeal';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

const NOW = Date.parse('2026-03-11T10:00:00Z');
const TEMPLATE = { family_personal_structure_only: true };
const FAMILY = { requireFamilyMealSnapshot: true };

const push = jest.mocked(router.push);
const pushedParams = () => readRecord(readRecord(push.mock.lastCall?.[0]).params);
const settle = () => jest.advanceTimersByTimeAsync(0);

beforeEach(() => {
  jest.useFakeTimers({ now: NOW });
  alerts.clear();
  push.mockClear();
});

test('on a full disk a day of seven meals shows five, and opens at dinner with all seven', async () => {
  const slots = ['breakfast', 'lunch', 'pre_or_post_workout_meal', 'snack', 'other', 'dinner', 'extra'];
  const day = dayOf(slots.map((slot) => meal(slot)));
  const options = optionsWith({ focusMealSlot: 'dinner', focusMealIndex: 0 });
  disk.before = ({ kind }) => (kind === 'set' ? Promise.reject(new Error('disk is full')) : undefined);

  openAutoPlan(day, options);

  expect(foodWindowOf(day, options).rows).toHaveLength(5);
  expect(pushedParams().meal_slot).toBe('dinner');
  expect(parseJsonArrayParam(pushedParams().day_meals_snapshot)).toMatchObject(
    slots.map((slot) => ({ slot })),
  );
  await settle();
  expect(disk.entries.size).toBe(0);
  expect(alerts.current()).toBeNull();
});

test('the route holds every field as text, and the stored copy says the same', async () => {
  const items = [food('Творог 5%', 121, 150), { name: 'Мёд', grams: 10, macros: { kcal: 30, carbs: 8.4 } }];
  const day = dayOf([meal('lunch', { title: 'Обед', target_kcal: 0, targets: { kcal: 640.5 }, items })]);

  openAutoPlan(day, optionsWith({ dayTargets: { kcal: 1834.5, protein: 95.46, fat: 0, carbs: 210 } }));
  await settle();

  const { snapshot_key, ...fields } = pushedParams();
  expect(snapshot_key).toBe(`personal:${YMD}:2:lunch:${NOW}`);
  expect(fields).toEqual({
    ymd: YMD,
    day: '2',
    meal_slot: 'lunch',
    meal_title: 'Обед',
    require_snapshot: '0',
    meal_target_kcal: '641',
    day_target_kcal: '1835',
    day_target_protein: '95.5',
    day_target_fat: '0',
    day_target_carbs: '210',
    day_meals_snapshot: expect.stringContaining('"target_kcal":641'),
    remaining_rebalance_contract: 'null',
    remaining_rebalance_context: 'null',
    remaining_day_hint: expect.stringContaining('"hint":null'),
    kcal: '212',
    protein: '0',
    fat: '0',
    carbs: '8.4',
    items_snapshot: expect.stringContaining('Творог 5%'),
  });
  const stored = JSON.parse(disk.entries.get(`dorvak.autoPlanSnapshot.v1:${snapshot_key}`) ?? '');
  expect(stored).toMatchObject({ version: 'auto_plan_snapshot_v1', stored_at: NOW });
  expect(Object.keys(fields).map((name) => snapshotCacheParam(stored, name) ?? 'null')).toEqual(
    Object.values(fields),
  );
});

test.each([
  [
    'the position in the whole day when the slot is unknown',
    { focusMealSlot: 'other', focusMealIndex: 2 },
    'snack',
  ],
  [
    'the first with food when the one in focus has none',
    { focusMealSlot: 'breakfast', focusMealIndex: 0 },
    'lunch',
  ],
  ["never a personal template in place of a family's meal", { ...FAMILY, focusMealSlot: 'lunch' }, 'snack'],
])('the meal opened is %s', (_name, options, slot) => {
  const day = dayOf([
    meal('breakfast', { items: [food('Чай', 1, 0)] }),
    meal('lunch', TEMPLATE),
    meal('snack', { ...TEMPLATE, family_meal_projection_contract: 'family_member_meal_projection.v1' }),
  ]);
  openAutoPlan(day, optionsWith(options));
  expect(pushedParams().meal_slot).toBe(slot);
});

test.each([
  ['no meal has food', [meal('lunch', { items: [] })], {}, 'AI план'],
  ['a family has only templates', [meal('lunch', TEMPLATE)], FAMILY, 'Семейный рацион ещё подтягивается'],
  ["the family's meals are awaited", [meal('lunch')], { familyNutritionPending: true }, undefined],
])('nothing is opened or stored when %s', async (_name, meals, options, alertTitle) => {
  openAutoPlan(dayOf(meals), optionsWith(options));
  await settle();
  expect(alerts.current()?.title).toBe(alertTitle);
  expect(push).not.toHaveBeenCalled();
  expect(disk.entries.size).toBe(0);
});

test.each([
  [[meal('first_main_meal')], 'first_main_meal'],
  [[], 'breakfast'],
])("the ration builder opens at the day's first meal (%#)", (meals, open_slot) => {
  openRationBuilder(dayOf(meals));
  expect(push).toHaveBeenCalledWith({ pathname: '/plan/ration-builder', params: { ymd: YMD, open_slot } });
});
