/*
 * Drives the workout editor, the template library and the workout card through the rendered
 * screen, against a test service and an in-memory disk. Time is faked, so the helpers that press,
 * type and show also advance it to let pending work finish. Each test reads its outcome from what
 * is on the screen, which requests reached the service, which drafts are left on the disk and
 * which days onSaved was given. Reopening the editor mounts a new tree while disk and service
 * stay, and most drafts are checked that way.
 */
import { Stack } from 'expo-router';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { useState } from 'react';
import type { WorkoutAssignContext, CoachingWorkout } from '@/coaching/clients/records/coachingWorkout';
import { coachingWorkouts } from '@/coaching/transport/coachingClients';
import { HOUR_MS } from '@/lib/clock';
import type { LocalDay } from '@/lib/localDay';
import { pressBack } from '@/platform/backButton.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { IsHidden } from '@/ui/useMayMove';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { CoachWorkoutCard } from './CoachWorkoutCard';
import { NativeTemplateLibrary } from './NativeTemplateLibrary';
import { NativeWorkoutEditor } from './NativeWorkoutEditor';
import { workoutTemplateSource } from './SaveWorkoutTemplate';

/**
 * Must be the day of the fake clock below, since the editor compares a workout's day with today.
 */
const TODAY = '2026-03-11' as LocalDay;
const SAVE = 'POST /coaching/workouts';
const TRAINER = 'usr_trainer';

let service: TestService;
let app: ReturnType<typeof renderRouter> | undefined;

beforeEach(async () => {
  // Otherwise show would unmount a tree left over from the test before.
  app = undefined;
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  service = startService();
  setReducedMotion(true);
  await signIn(service, 'trainer');
});

/**
 * The async variant lets promise callbacks run between timers, so a chain of storage and requests
 * can finish within one call.
 */
const pass = (durationMs = 2000) => act(() => jest.advanceTimersByTimeAsync(durationMs));

/**
 * Takes the first match when several buttons share a name, and fails when there is none.
 */
async function press(name: string | RegExp, role = 'button') {
  fireEvent.press(screen.getAllByRole(role, { name })[0]!);
  await pass();
}

async function type(label: string, text: string) {
  fireEvent.changeText(screen.getByLabelText(label), text);
  await pass(0);
}

/**
 * The old tree goes first, so a second call in one test begins with fresh component state and
 * finds only what was stored or sent.
 */
async function show(Page: () => React.ReactElement | null) {
  app?.unmount();
  app = renderRouter(
    { _layout: () => <Stack />, index: Page, '[...elsewhere]': () => null },
    { initialUrl: '/' },
  );
  await pass();
}

/**
 * The days given to onSaved since the last openEditor. An empty list after a save means that the
 * editor stayed open.
 */
let saved: (LocalDay | undefined)[];

interface Opened {
  items: CoachingWorkout[];
  context: WorkoutAssignContext;
}

/** The page that a trainer plans a ward's day on, with the editor open. */
async function openEditor({ ward = 'usr_ward', day = TODAY, changing = false } = {}) {
  // Read anew at each opening, so a changed workout comes with the revision that the service holds
  // now.
  const { items, context }: Opened = await coachingWorkouts.workouts(day, ward);
  saved = [];
  await show(function Day() {
    const [isOpen, setOpen] = useState(true);
    if (!isOpen) return null;
    return (
      <NativeWorkoutEditor
        owner={TRAINER}
        ward={ward}
        day={day}
        original={changing ? items[0] : null}
        context={context}
        onClose={() => setOpen(false)}
        onSaved={(day) => {
          saved.push(day);
          setOpen(false);
        }}
      />
    );
  });
}

/**
 * Needs an open, unlocked editor and leaves the picker closed.
 */
async function write(title: string, exercises = 1) {
  await type('Название тренировки', title);
  await press('＋ Упражнение');
  // An added exercise no longer matches this name, so two rounds add two exercises instead of
  // ticking one on and off.
  for (let count = 0; count < exercises; count++) await press(/^Добавить: /, 'checkbox');
  await press(/^Готово/);
}

const drafts = () => [...disk.entries.keys()].filter((key) => key.startsWith('coaching.draft.'));
/**
 * In order of arrival, including requests whose answer was lost.
 */
const sentTitles = () => service.requests(SAVE).map(({ body }) => (body as { title: string }).title);

test('a save whose answer was lost ends its own draft, and none that is being written elsewhere', async () => {
  await openEditor();
  await write('Ноги');
  // The service does receive and handle this request; the app just never hears of it, so the
  // command stays pending.
  service.fault(SAVE, { lose: 'answer' });
  await press('Сохранить тренировку');
  expect(screen.getByRole('button', { name: 'Проверить незавершённое сохранение' })).toBeEnabled();
  await press('Закрыть · продолжить позже');
  expect(drafts()).toHaveLength(1);

  // Another editor with another draft key, yet it finds the same pending command, because that is
  // kept per trainer.
  await openEditor({ changing: true });
  await press('Проверить незавершённое сохранение');
  expect(screen.getByText('Сохранено.')).toBeOnTheScreen();
  expect(saved).toEqual([]);
  // This one is still there.
  expect(drafts()).toEqual([expect.stringContaining('.usr_ward.workout')]);
  await type('Название тренировки', 'Спина и плечи, тяжёлая');
  await press('Сохранить тренировку');
  expect(saved).toEqual([TODAY]);
  // The first title appears twice: once from the save that lost its answer and once from the
  // check, which sends the pending command again.
  expect(sentTitles()).toEqual(['Ноги', 'Ноги', 'Спина и плечи, тяжёлая']);
  expect(drafts()).toEqual([]);
});

test('while a save runs nothing closes the editor, and once saved the draft has gone', async () => {
  await openEditor();
  await write('Ноги');
  // Keeps the request open at the service, so the back button is pressed while the save is still
  // busy.
  const sending = service.hold(SAVE);
  await press('Сохранить тренировку');
  await sending.arrived;
  act(() => void pressBack());
  expect(screen.getByText('Новая тренировка')).toBeOnTheScreen();
  sending.release();
  await pass();
  expect(saved).toEqual([TODAY]);
  expect(drafts()).toEqual([]);
});

test('a workout that the service refuses for good is still on the phone', async () => {
  await openEditor();
  await write('Ноги');
  // Leaves the trainer with reading alone, so the service turns the save down.
  await service.control('POST /__control/coaching/consent', { ward: 'ward', scopes: ['training.read'] });
  await press('Сохранить тренировку');
  expect(screen.getByText('Доступ к изменению закрыт. Обновите раздел.')).toBeOnTheScreen();
  expect(screen.getByRole('button', { name: 'Сохранить тренировку' })).toBeDisabled();
  await press('Закрыть · продолжить позже');
  // A new tree, so the title can come only from the stored draft.
  await openEditor();
  expect(screen.getByLabelText('Название тренировки')).toHaveDisplayValue('Ноги');
});

test('a workout written over midnight is given another day, and one that is changed may keep its own', async () => {
  await openEditor();
  await write('Ноги');
  // 08:00 and 16 hours make midnight UTC on 12 March, while the draft still says the 11th. The
  // editor refuses before anything is sent.
  await pass(16 * HOUR_MS);
  await press('Сохранить тренировку');
  expect(screen.getByText('Этот день уже прошёл. Выберите другую дату.')).toBeOnTheScreen();
  await press('Выбрать дату тренировки');
  // The test's tree takes the month for a part of the window that it covers.
  fireEvent.press(screen.getByLabelText('12.03.2026', { includeHiddenElements: true }));
  await pass();
  expect(screen.queryByText(/Этот день уже прошёл/)).toBeNull();
  await press('Сохранить тренировку');
  expect(saved).toEqual(['2026-03-12']);

  // Where the service is, it is still yesterday.
  await service.control('POST /__control/clock', { now: '2026-03-11T20:00:00Z' });
  // The draft's day equals the original's own day, so the editor lets it through although the
  // phone is already on the 12th.
  await openEditor({ changing: true });
  await press('Сохранить тренировку');
  expect(saved).toEqual([TODAY]);
});

test('a workout becomes a template once, and no other command goes in its place', async () => {
  const { items }: Opened = await coachingWorkouts.workouts(TODAY, 'usr_ward');
  await openEditor();
  await write('Ноги');
  // Unlike a lost answer, this never reaches the service, which is why no request is counted
  // below.
  service.fault(SAVE, { lose: 'request' });
  await press('Сохранить тренировку');
  await show(() => <CoachWorkoutCard owner={TRAINER} workout={items[0]!} />);
  await press('Проверить предыдущее сохранение');
  expect(screen.getByText('Сначала завершите сохранение тренировки в редакторе.')).toBeOnTheScreen();
  expect(service.requests(SAVE)).toHaveLength(0);

  // Takes the pending workout away by hand; as long as it is stored, the card does not send a
  // template.
  disk.entries.delete(`coaching.training.pending.v1.${TRAINER}`);
  await show(() => <CoachWorkoutCard owner={TRAINER} workout={items[0]!} />);
  await press('Сохранить как шаблон');
  expect(screen.getByRole('button', { name: '✓ Добавлено в мои шаблоны' })).toBeDisabled();
  expect((await coachingWorkouts.templates()).items[0]).toMatchObject({ title: items[0]!.title });
});

test('a rest for all sets goes to the exercise it was asked for, and can be taken back', async () => {
  const rests = () => screen.getAllByLabelText(/Отдых мин:сек$/).map(({ props }) => props.value);
  const enterRest = async (text: string) => {
    const [first] = screen.getAllByLabelText('Подход 1: Отдых мин:сек');
    fireEvent.changeText(first!, text);
    fireEvent(first!, 'blur');
    await pass(0);
  };
  await openEditor();
  await write('Ноги', 2);
  // The first exercise now has two sets and the second one, which makes three rest fields once
  // both are unfolded.
  await press('＋ Подход');
  await press(/раскрыть/);
  await enterRest('2,30');
  await press('Во всей тренировке');
  expect(rests()).toEqual(['2:30', '2:30', '2:30']);
  await press('Отменить массовое изменение отдыха');
  // Undo brings back the text as it was typed, "2,30" and not the formatted "2:30", and the empty
  // fields as empty.
  expect(rests()).toEqual(['2,30', '', '']);

  await enterRest('3');
  expect(screen.getByText('Отдых 3:00 — применить ко всем подходам?')).toBeOnTheScreen();
  await press('↑ Выше');
  expect(screen.queryByText(/применить ко всем/)).toBeNull();
});

test('a copy opens as a copy of its own template, whatever was opened and closed before', async () => {
  const title = () => screen.getByLabelText('Название тренировки');
  await show(() => <NativeTemplateLibrary owner={TRAINER} />);
  await press('＋ Создать свой шаблон');
  await press('Закрыть · продолжить позже');
  // Opening and closing without typing already leaves a draft, so a copy stored under the same key
  // would open empty.
  expect(drafts()).toHaveLength(1);
  await press('▸ Шаблоны тренировок');
  await press('Создать копию');
  expect(title()).toHaveDisplayValue('Ноги и корпус · копия');
  await press('Закрыть · продолжить позже');
  // The second template's button; press would take the first one again.
  fireEvent.press(screen.getAllByRole('button', { name: 'Создать копию' })[1]!);
  await pass();
  expect(title()).toHaveDisplayValue('Спина и плечи · копия');
  await press('Сохранить шаблон');
  expect(screen.getByText('Спина и плечи · копия')).toBeOnTheScreen();
  await press('＋ Создать свой шаблон');
  expect(title()).toHaveDisplayValue('');
});

test('a template saved from a ward’s workout is in the open library on the way back', async () => {
  // Replaced by the page's own setter at its first render, so the test can hide the library from
  // outside.
  let hide = (_isHidden: boolean) => {};
  const Page = () => {
    const [isHidden, setHidden] = useState(false);
    hide = setHidden;
    return (
      <IsHidden value={isHidden}>
        <NativeTemplateLibrary owner={TRAINER} />
      </IsHidden>
    );
  };
  await show(Page);
  await press('▸ Шаблоны тренировок');
  const templates = () => screen.getAllByRole('button', { name: 'Создать копию' }).length;
  const before = templates();
  const { items }: Opened = await coachingWorkouts.workouts(TODAY, 'usr_ward');
  // Goes straight to the service, past the library, which therefore learns of it only by loading
  // again.
  await coachingWorkouts.save({
    request_id: crypto.randomUUID(),
    template_id: crypto.randomUUID(),
    base_revision: 0,
    archived: false,
    ...workoutTemplateSource(items[0]!),
  });
  // Two separate acts: in a single one the updates would be batched, isHidden would end as it
  // began and no load would start.
  act(() => hide(true));
  act(() => hide(false));
  await pass();
  expect(templates()).toBe(before + 1);
});

test('a draft that cannot be read is told once, and the next opening begins afresh', async () => {
  // The key that a new workout for this ward and day uses, at revision 0, holding JSON that is cut
  // off in the middle.
  disk.entries.set(`coaching.draft.v1.${TRAINER}.usr_ward.${TODAY}.0`, '{"schema":1,"val');
  await openEditor();
  expect(screen.getByText(/Не удалось прочитать черновик/)).toBeOnTheScreen();
  await openEditor();
  await write('Ноги');
  expect(drafts()).toHaveLength(1);
});
