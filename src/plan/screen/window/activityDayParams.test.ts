import { addressJson } from '@/lib/addressValues';
import { activityDayParamsOf } from './activityDayParams';

const PLAN = { user_id: 'usr_1', week_start_ymd: '2026-03-09T00:00:00', week_index: '2' };
const workout = { title: 'Жим 70% & «пауза» 100%25' };

test('the day travels encoded once, and is read whether or not the router has decoded it', () => {
  const { day_payload, ...params } = activityDayParamsOf(
    { date: '2026-03-12', day_index: 3, workout, activity_note: 'Легко' },
    PLAN,
  );
  expect(params).toEqual({
    ymd: '2026-03-12',
    day: '3',
    user_id: 'usr_1',
    week_key: '2026-03-09',
    week_index: '2',
  });

  const day = {
    ymd: '2026-03-12',
    day_index: '3',
    week_key: '2026-03-09',
    week_index: 2,
    workout,
    training_strategy_note: 'Легко',
  };
  expect(decodeURIComponent(day_payload)).toBe(JSON.stringify(day));
  expect(addressJson(day_payload)).toEqual(day);
  expect(addressJson(decodeURIComponent(day_payload))).toEqual(day);
});

test('a family’s day opens under its index in the member’s own week', () => {
  const plan = { week_plan: [{ ymd: '2026-03-12', day_index: 5 }] };
  expect(activityDayParamsOf({ ymd: '2026-03-12', day_index: 3 }, plan).day).toBe('5');
});

test('a day without a workout can be opened too', () => {
  expect(addressJson(activityDayParamsOf({}, null).day_payload)).toMatchObject({
    workout: {},
    week_index: 0,
  });
});
