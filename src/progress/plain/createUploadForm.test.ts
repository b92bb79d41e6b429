/*
 * Drives the form store without a screen, from picking photos to the shown answer, with a memory
 * gallery and a test service.
 */
import { gallery } from '@/platform/photos.memory';
import { takeAlerts } from '@testing/alerts';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { createUploadForm } from './createUploadForm';

const UPLOAD = 'POST /upload-photos/';

let service: TestService;
beforeEach(async () => {
  service = startService();
  await signIn(service);
});

// A null choice stands for a member who picks nothing, so the side stays empty and submitting ends
// in the alert. Its text is empty, hence the bare colon at the end.
test('nothing is sent before both photos are picked; then all goes out as typed, and the answer is shown whole', async () => {
  const form = createUploadForm();
  await form.pickImage('front');
  gallery.choice = null;
  await form.pickImage('side');
  await form.handleSubmit();
  expect(takeAlerts()).toEqual(['Пожалуйста, выбери оба фото: ']);
  expect(service.requests(UPLOAD)).toEqual([]);

  service.intercept(UPLOAD, () => Response.json({ run_id: 'run_1' }));
  gallery.choice = '/9j/4AAQSkZJRgABAQAAAQABAAD/2Q==';
  await form.pickImage('side');
  form.edit('weight', '82,50');
  await form.handleSubmit();
  // The comma and the trailing zero of "82,50" must survive, and untouched fields go out as empty
  // texts or with their defaults, not left out.
  expect(service.requests(UPLOAD).at(-1)?.body).toEqual({
    gender: 'male',
    age: '',
    height: '',
    weight: '82,50',
    waist_circumference: '',
    hip_circumference: '',
    chest_circumference: '',
    neck_circumference: '',
    biceps_circumference: '',
    activity_level: '3',
    user_id: 'usr_solo',
    front_photo: expect.anything(),
    side_photo: expect.anything(),
  });
  expect(form.get().result).toBe('{\n  "run_id": "run_1"\n}');
});

// The age was left empty. The service's sentence appears after the "Ошибка" prefix rather than a
// general failure text.
test('a refusal is shown in the words of the service', async () => {
  const form = createUploadForm();
  await form.pickImage('front');
  await form.pickImage('side');
  await form.handleSubmit();
  expect(form.get().result).toBe('Ошибка: Проверь возраст.');
});
