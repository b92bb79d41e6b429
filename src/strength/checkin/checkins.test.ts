import { addDays, localToday } from '@/lib/localDay';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { buildStrengthCalendar } from '../calendar/strengthCalendar';
import {
  buildInitialCheckin,
  checkinObjection,
  checkinReport,
  type CheckinTarget,
  getStrengthCompletion,
  type StrengthCheckinDraft,
} from './checkinDraft';
import { createCheckins, keyOf } from './createCheckins';

function targetOn(ymd: string, exerciseId = 'bench_barbell'): CheckinTarget {
  const set = { reps: 8, weight_kg: 47.5 };
  const workout = { strength_focus: { enabled: true, exercise_id: exerciseId, work_sets: [set, set, set] } };
  const [day] = buildStrengthCalendar({ week_plan: [{ ymd, workout }] }, null, []);
  return {
    day: day!,
    exerciseId,
    userId: 'usr_ward',
    today: localToday(),
    planStartYmd: null,
    profileWeightKg: 82,
  };
}

function trained(reps: string[]): StrengthCheckinDraft {
  const draft = buildInitialCheckin(targetOn('').day.strength);
  const sets = draft.set_results.map((set, at) => ({ ...set, actual_reps: reps[at] ?? '' }));
  return { ...draft, done: 'done', set_results: sets };
}

test.each([
  [['8', '8', '7'], 'partial', 23 / 24],
  [['9', '9', '7'], 'partial', 25 / 24],
  [['8', '9', '8'], 'complete', 25 / 24],
  [['0', '0', '0'], 'adjust', 0],
])('3 × 8 done as %j is %s', (reps, kind, ratio) => {
  expect(getStrengthCompletion(trained(reps))).toMatchObject({ kind, ratio });
});

test('what is no number, and a day to come, are not saved', () => {
  expect(checkinObjection(trained(['8', '8', '7о']), targetOn(localToday()))).toMatch(/фактические повторы/);
  expect(checkinObjection(trained(['8', '8', '7']), targetOn(addDays(localToday(), 1)))).toMatch(/^Будущий/);
});

test("a skipped day still sends the plan's sets; dips send the body's weight and none on a bar", () => {
  const skipped = checkinReport({ ...trained(['8']), done: 'failed' }, targetOn('2026-03-09'));
  expect(skipped).toMatchObject({ done: false, actual_total_reps: 0, body_weight_kg: null });
  expect(skipped.sets[0]).toMatchObject({
    actual_weight_kg: 47.5,
    actual_extra_weight_kg: null,
    actual_reps: 8,
  });
  const dips = checkinReport(trained(['8']), targetOn('2026-03-09', 'weighted_dip'));
  expect([dips.body_weight_kg, dips.sets[0]?.actual_weight_kg]).toEqual([82, null]);
});

test('older pages add to the journal, and no page replaces a form that is unsaved', async () => {
  const service = startService();
  await signIn(service, 'ward');
  const targets = Array.from({ length: 52 }, (_, back) => targetOn(addDays(localToday(), -1 - back)));
  for (const target of targets) {
    await service.call('ward', 'POST /strength/checkin', checkinReport(trained(['8', '8', '8']), target));
  }
  const { history, forms, patchCheckin, loadSavedStrengthCheckins: load } = createCheckins(() => {});
  const edited = [targets[0]!, targets[51]!];
  edited.forEach((target) => patchCheckin(target, { note: 'ещё пишу' }));

  await load('usr_ward', '');
  expect(history.get().entries).toHaveLength(50);
  await load('usr_ward', '', history.get().nextBefore!);
  expect(history.get().entries.map((entry) => entry.day_ymd)).toEqual(targets.map(({ day }) => day.ymd));
  expect(history.get().nextBefore).toBeNull();
  expect(edited.map((target) => forms.get().drafts[keyOf(target)]?.note)).toEqual(['ещё пишу', 'ещё пишу']);
});

test('the half-filled forms of two days outlast a closed app', async () => {
  await signIn(startService(), 'ward');
  const days = [targetOn(localToday()), targetOn(addDays(localToday(), -3))];
  const { patchCheckin } = createCheckins(() => {});
  days.forEach((target, at) => patchCheckin(target, { note: `день ${at}` }));

  const { forms, recall } = createCheckins(() => {});
  await recall('usr_ward');
  expect(days.map((target) => forms.get().drafts[keyOf(target)]?.note)).toEqual(['день 0', 'день 1']);
});

test('typed sets outlast a result that is saved elsewhere, such as the first set of the workout', async () => {
  const service = startService();
  await signIn(service, 'ward');
  const target = targetOn(localToday());
  const { forms, patchSetResult, loadSavedStrengthCheckins: load } = createCheckins(() => {});
  await load('usr_ward', '');
  patchSetResult(target, 1, { actual_reps: '6' });
  patchSetResult(target, 2, { actual_reps: '5' });

  await service.call('ward', 'POST /strength/checkin', checkinReport(trained(['8']), target));
  await load('usr_ward', '');
  const typed = forms.get().drafts[keyOf(target)]?.set_results.map(({ actual_reps }) => actual_reps);
  expect(typed).toEqual(['8', '6', '5']);
});
