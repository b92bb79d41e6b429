/*
 * Runs the weekly report against a test service with a fake clock, from typing to what the service
 * received and what the member was told. Each test first prepares weeks and signs in, then opens
 * the tab through openReport, since the report needs loaded progress. Calls that wait for the
 * service run side by side with settle, because time moves only when a test moves it. Alerts are
 * collected by takeAlerts and compared as a whole list, so an unexpected one fails the test too.
 */
import { DAY_MS } from '@/lib/clock';
import { photoRunsOf } from '@service/world/progress/photoRuns';
import { answerAlert, takeAlerts } from '@testing/alerts';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { createProgress } from '../createProgress';
import { createWeeklyReport } from './createWeeklyReport';
import { weeklyCheckinOf } from './weeklyCheckin';

/**
 * Method and path together name a route, for counting its requests as well as for making it fail
 * or wait.
 */
const CHECKIN = 'POST /progress/usr_solo/checkin';
const UPLOAD = 'POST /upload-photos/';

/**
 * Replaced before each test, so requests and members don't leak from one to the next.
 */
let service: TestService;

/** Long enough for a failed read to be tried again. */
const settle = () => jest.advanceTimersByTimeAsync(1000);

/** The last day of a week, after earlier ones that ended with these weights. */
const reportWeeks = (...weights: number[]) =>
  service.control('POST /__control/progress/weeks', {
    email: 'solo@velmolab.example',
    bodies: weights.map((weight_kg) => ({ weight_kg })),
    day_index: 6,
  });

/** Opens the tab with its report. */
async function openReport() {
  // The report is built on the progress store and subscribes to it, so both are opened before the
  // first visit loads anything.
  const progress = createProgress();
  const report = createWeeklyReport(progress);
  progress.open();
  report.open();
  // Awaiting the visit alone could hang: if it waits on a timer, only settle makes that timer
  // fire.
  await Promise.all([progress.visit(), settle()]);
  // The report's own methods are spread first. Its "get" remains the form, while "state" is the
  // data of the tab.
  return {
    ...report,
    state: progress.get,
    // Worked out anew at each call, so a test sees the standing after its latest step.
    standing: () => weeklyCheckinOf(progress.get()),
    refresh: () => Promise.all([progress.refreshProgress(), settle()]),
    save: () => Promise.all([report.submitWeeklyCheckin(), settle()]),
    async pickBoth() {
      await report.pickWeeklyPhoto('front');
      await report.pickWeeklyPhoto('side');
    },
    /** Turns the given days on or off. */
    press: (...days: number[]) => days.forEach(report.toggleTrainingDay),
  };
}

const sentReports = () => service.requests(CHECKIN).map(({ body }) => body as Record<string, unknown>);

beforeEach(() => {
  // Set before the service starts, so that both sides begin on 2026-03-11, the date that the first
  // test expects in the series.
  jest.useFakeTimers({ now: new Date('2026-03-11T12:00:00+01:00') });
  service = startService();
});

test('a whole report goes out once, and the tab and the plan know of it before the member does', async () => {
  // Four weights make week indexes 0 to 3, which is why covered_week_index is 3 below.
  await reportWeeks(82, 81, 80.5, 80);
  await signIn(service);
  const report = await openReport();
  expect(report.standing()).toMatchObject({ weeklyReportBadge: 'доступно', statusLine: 'Можно сохранять' });
  await report.pickBoth();
  report.editMeasurement('weight_kg', '82,5');
  // Pressing the present days first turns them off, so only 5, 0, 4 and 2 remain, whatever the
  // default was. They are pressed out of order to show that they go out sorted, and four of them
  // avoid the question about few days.
  report.press(...report.state().nextTrainingDaysPref, 5, 0, 4, 2);
  await report.save();

  // Both sides travel in one upload.
  expect(service.requests(UPLOAD)).toHaveLength(1);
  const run = photoRunsOf(service.member()).at(-1);
  expect(sentReports()).toEqual([
    expect.objectContaining({
      weight_kg: 82.5,
      covered_week_index: 3,
      photo_run_id: run?.id,
      photo_front_url: run?.front,
      next_training_schedule_action: 'set_days',
      next_training_days_pref: [0, 2, 4, 5],
    }),
  ]);
  const { series, nextTrainingDaysPref, typedMeasurements } = report.state();
  expect(series.weight_kg.at(-1)).toEqual({ date: '2026-03-11', value: 82.5 });
  // The days now come from the reloaded plan, as the typed values and picked photos have been
  // cleared.
  expect([nextTrainingDaysPref, typedMeasurements, report.get().photos]).toEqual([[0, 2, 4, 5], null, {}]);
  expect(report.standing()).toMatchObject({ weeklyReportBadge: 'готово', statusLine: '' });
  expect(takeAlerts()).toEqual(['ОК: Недельное обновление сохранено']);
});

test('days that were not confirmed are sent again, and photos that have arrived are not', async () => {
  await reportWeeks(82, 81);
  await service.control('POST /__control/progress/misread-days', {
    email: 'solo@velmolab.example',
    days: [1, 1, 3, 5],
  });
  await signIn(service);
  const report = await openReport();
  await report.pickBoth();
  report.press(...report.state().nextTrainingDaysPref, 1, 3, 5);
  await report.save();
  expect(takeAlerts()).toEqual([expect.stringContaining('сервер не подтвердил тренировочные дни')]);
  // The choice is still there because it is cleared only after a confirmed save.
  expect(report.state().chosenTrainingDays).toEqual([1, 3, 5]);

  // After this load the tab knows of today's run, so the second save takes the photos from it.
  await report.refresh();
  expect(report.standing().todayPhotoRun).not.toBeNull();
  await report.save();
  expect(takeAlerts()).toEqual(['ОК: Недельное обновление сохранено']);
  expect(service.requests(UPLOAD)).toHaveLength(1);
  expect(sentReports().map((sent) => sent.next_training_days_pref)).toEqual([
    [1, 3, 5],
    [1, 3, 5],
  ]);
  expect(sentReports()[1]?.photo_run_id).toBe(photoRunsOf(service.member()).at(-1)?.id);
});

test('a slip of the finger is put right before anything is sent, and a real loss is believed', async () => {
  // The last weight, 84, is also what the profile holds, and the form falls back to it below.
  await reportWeeks(100, 98.5, 97, 95.5, 94, 92.5, 91, 89.5, 88, 87, 86, 85, 84);
  await signIn(service);
  const report = await openReport();
  report.editMeasurement('weight_kg', '38');
  await report.save();
  expect(takeAlerts()).toEqual([expect.stringMatching(/^Проверь вес/)]);
  expect(report.state().measurementDraft.weight_kg).toBe('84');
  // The weight is judged before anything is sent, so the doubtful report leaves no request.
  expect(sentReports()).toEqual([]);

  report.editMeasurement('weight_kg', '83');
  await report.save();
  expect(takeAlerts()).toEqual(['ОК: Недельное обновление сохранено']);
  expect(sentReports()).toEqual([expect.objectContaining({ weight_kg: 83, photo_run_id: null })]);
});

test('what was typed survives a refusal and a lost answer, until the week is reported', async () => {
  await reportWeeks(82, 81);
  await signIn(service);
  const report = await openReport();
  await report.pickBoth();
  report.press(6);
  const days = report.state().nextTrainingDaysPref;
  service.fault(CHECKIN, { status: 500, times: 2 });
  // Each round changes the waist. The photos are analysed together with the figures, so each round
  // uploads them anew.
  for (const waist of ['106,5', '86,5']) {
    report.editMeasurement('waist_cm', waist);
    await report.save();
  }
  // The third save has the same figures and photos as the second. It reuses that upload, which
  // leaves two runs below and not three.
  service.fault(CHECKIN, { lose: 'answer' });
  await report.save();
  const refused = 'Ошибка: checkin HTTP 500';
  expect(takeAlerts()).toEqual([refused, refused, expect.stringMatching(/Нет связи/)]);
  expect(photoRunsOf(service.member()).map(({ body }) => body.waist_cm)).toEqual([106.5, 86.5]);
  // The waist is kept as the text that was typed, with its comma, and not as the parsed number.
  expect(report.state()).toMatchObject({
    measurementDraft: { weight_kg: '81', waist_cm: '86,5' },
    nextTrainingDaysPref: days,
  });
  await report.save();
  expect(takeAlerts()).toEqual(['ОК: Недельное обновление сохранено']);
  expect(report.state().typedMeasurements).toBeNull();
});

test('what was typed for a week that another phone has reported is not offered for the next one', async () => {
  await reportWeeks(82, 81);
  await signIn(service);
  const report = await openReport();
  // Typing comes before the other phone's report, so the text is tied to the week that is open
  // now.
  report.editMeasurement('weight_kg', '77');
  report.press(6);
  await service.control('POST /__control/plan/weekly-checkin', { email: 'solo', training_days: [1, 3] });
  // Seven days on, the next week is due. The refresh then shows a later week end, and the old text
  // is dropped.
  await jest.advanceTimersByTimeAsync(7 * DAY_MS);
  await report.refresh();
  expect(report.standing().weeklyCheckinOpen).toBe(true);
  expect(report.state()).toMatchObject({
    measurementDraft: { weight_kg: '81' },
    chosenTrainingDays: null,
  });
});

test('one or two days are asked about, an open field and a closed week are told', async () => {
  await reportWeeks(82, 81);
  await signIn(service);
  const report = await openReport();
  // Leaves day 3 alone, and a single day brings up the question.
  report.press(...report.state().nextTrainingDaysPref, 3);
  await report.save();
  expect(takeAlerts()).toEqual([expect.stringContaining('Вы выбрали 1 тренировочный день.')]);
  // Two commas don't make a number. The question about days still comes first, so it has to be
  // answered before the error appears.
  report.editMeasurement('neck_cm', '38,5,1');
  await report.save();
  answerAlert('Сохранить');
  expect(takeAlerts()).toEqual(['Ошибка: Заполни замеры: вес, грудь, талия, бёдра, шея и бицепс.']);
  report.editMeasurement('neck_cm', '38,5');
  await report.save();
  answerAlert('Сохранить');
  // The save starts from the alert's button and nobody awaits it, so the clock is moved once more
  // to let it finish.
  await settle();
  expect(takeAlerts()).toEqual(['ОК: Недельное обновление сохранено']);

  // With day 3 this makes three days, so no question comes and the closed week is met directly.
  report.press(1, 5);
  await report.save();
  expect(takeAlerts()).toEqual(['Рано: Недельное обновление доступно раз в 7 дней.']);
  expect(sentReports()).toHaveLength(1);
});

test('a report that is answered after a sign-out is told to nobody', async () => {
  await reportWeeks(82, 81);
  await signIn(service);
  const report = await openReport();
  // One photo alone is not uploaded, so the report itself is the request that is held.
  await report.pickWeeklyPhoto('front');
  const checkin = service.hold(CHECKIN);
  const done = report.save();
  // Waits until the report has reached the service, so the sign-out falls between sending and
  // answer.
  await checkin.arrived;
  await signOut();
  await signIn(service, 'ward');
  checkin.release();
  await done;
  expect(takeAlerts()).toEqual([]);
  // The change of member resets the form. The old save leaves it untouched, as it no longer
  // belongs to the same member.
  expect(report.get()).toMatchObject({ photos: {}, isSaving: false });
  expect(report.state().typedMeasurements).toBeNull();
});
