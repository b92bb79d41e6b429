import { updateBodyMeasurements } from '@/lib/profile/profileStore';
import { appState } from '@/platform/appState';
import { gallery } from '@/platform/photos.memory';
import { baselineOf } from '@service/world/baseline';
import { photoRunsOf } from '@service/world/progress/photoRuns';
import { answerAlert, takeAlerts } from '@testing/alerts';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { createBodyInput } from './createBodyInput';

let service: TestService;
beforeEach(() => {
  service = startService();
});

const openPlan = jest.fn();

async function openForm() {
  const form = createBodyInput(openPlan);
  await form.load();
  return form;
}

async function openBeforePlan() {
  service.member().planStartDay = null;
  await signIn(service);
  return openForm();
}

async function pickBoth({ pickImage }: ReturnType<typeof createBodyInput>) {
  await pickImage('front');
  await pickImage('side');
}

test('what was typed is still there after the gallery, and is sent with the photos', async () => {
  const form = await openBeforePlan();
  expect(form.get()).toMatchObject({ regime: 'open', texts: { waist: '88' }, canSend: false });
  form.edit('waist', '092,50 см');
  const moves: boolean[] = [];
  const stop = appState.subscribe((isActive) => moves.push(isActive));
  await pickBoth(form);
  stop();
  expect(moves).toEqual([false, true, false, true]);
  expect(form.get()).toMatchObject({ texts: { waist: '092.50' }, canSend: true });

  await form.uploadForAnalysis();
  expect(photoRunsOf(service.member()).at(-1)?.body).toMatchObject({ waist_cm: 92.5, weight_kg: 82 });
  expect(service.member().profile?.measurements.waist).toBe(88);
  answerAlert('Приступим');
  expect(openPlan).toHaveBeenCalled();
});

test('a save leaves alone what another phone has measured since the form was opened', async () => {
  const form = await openBeforePlan();
  await updateBodyMeasurements({ waist: 71 });
  form.edit('chest', '105');
  await form.saveMeasurements();
  expect(service.member().profile?.measurements).toMatchObject({ waist: 71, chest: 105 });
  takeAlerts();
});

test('girths that the plan began without can be added, once', async () => {
  const { profile } = service.member();
  Object.assign(profile?.measurements ?? {}, { chest: null, neck: null, biceps: null });
  await signIn(service);
  const form = await openForm();
  const { measurementEditable } = form.get();
  expect([form.get().regime, measurementEditable('waist'), measurementEditable('neck')]).toEqual([
    'baselineToComplete',
    false,
    true,
  ]);
  form.edit('waist', '60');
  form.edit('chest', '104');
  form.edit('neck', '39');
  await form.saveMeasurements();
  expect(takeAlerts()).toEqual(['Ошибка: Заполни все замеры: грудь, талия, бёдра, шея и бицепс.']);

  form.edit('biceps', '36,5');
  await form.saveMeasurements();
  expect(takeAlerts()).toEqual([expect.stringMatching(/^Готово: Стартовые замеры добавлены/)]);
  expect(baselineOf(service.member()).measurements).toMatchObject({ waist: 88, biceps: 36.5 });
  expect(form.get().regime).toBe('baselineFixed');

  await form.pickImage('front');
  await form.saveMeasurements();
  await form.uploadForAnalysis();
  expect(form.get().photos).toEqual({});
  expect(takeAlerts().map((text) => text.split(':')[0])).toEqual([
    'Стартовые замеры зафиксированы',
    'Стартовые данные зафиксированы',
  ]);
});

test('each refusal is told, and leaves the form as it was', async () => {
  const form = await openBeforePlan();
  gallery.allowed = false;
  await form.pickImage('front');
  gallery.allowed = true;
  await form.uploadForAnalysis();
  await pickBoth(form);
  form.edit('neck', '9');
  await form.uploadForAnalysis();
  service.intercept('POST /upload-photos/', () => new Response(null, { status: 502 }));
  await form.uploadForAnalysis();
  service.fault('POST /profile/upsert', { status: 500 });
  await form.saveMeasurements();
  expect(takeAlerts()).toEqual([
    'Ошибка: Разреши доступ к галерее.',
    'Ошибка: Загрузи фото спереди и сбоку.',
    'Ошибка: Проверь обхват шеи.',
    'Ошибка: Не удалось отправить данные.',
    'Ошибка: Не удалось сохранить замеры.',
  ]);
  expect(form.get()).toMatchObject({ texts: { neck: '9' }, canSend: true, isSaving: false });
});

test('an analysis that is answered after a sign-out is shown to nobody', async () => {
  const form = await openBeforePlan();
  await pickBoth(form);
  const upload = service.hold('POST /upload-photos/');
  const done = form.uploadForAnalysis();
  await upload.arrived;
  await signOut();
  upload.release();
  await done;
  expect(takeAlerts()).toEqual([]);
});
