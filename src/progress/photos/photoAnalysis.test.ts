/*
 * Runs the weekly upload against a test service with a member signed in, and checks the form
 * fields on their own without sending. Between them the tests cover what reaches the service, what
 * comes back as references, and how failures are worded. The shared `upload` helper files its
 * report for `usr_solo`, which the last test relies on.
 */
import { normalizeProfile } from '@/lib/profile/profileRecord';
import { photos as library } from '@/platform/photos';
import { photoRunsOf } from '@service/world/progress/photoRuns';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { photoAnalysisUpload, uploadWeeklyPhotos } from './photoAnalysis';

const TYPED = { weight_kg: 82.5, chest_cm: 104, waist_cm: 87.5, hip_cm: 100, neck_cm: 39, biceps_cm: 36 };

let service: TestService;
beforeEach(async () => {
  service = startService();
  await signIn(service);
});

/**
 * Uses one picked photo for both sides. With nothing picked the address is an empty text.
 */
async function upload() {
  const { uri = '' } = (await library.pick({ quality: 0.9 })) ?? {};
  return uploadWeeklyPhotos({
    userId: 'usr_solo',
    body: TYPED,
    photos: { front: uri, side: uri },
    goal: 'Похудение',
    todayYmd: '2025-03-23',
  });
}

test("a week's photos go out with what was typed, and the report learns where they are", async () => {
  const references = await upload();
  const run = photoRunsOf(service.member()).at(-1);
  expect(run).toMatchObject({ isMale: true, heightCm: 180, body: TYPED });
  expect(references).toEqual({ runId: run?.id, date: run?.day, frontUrl: run?.front, sideUrl: run?.side });
});

test('the profile goes along as the service reads it', () => {
  const profile = normalizeProfile({
    basic: { gender: 'Ж', age: 41, height: '165' },
    goal: { goal: null, training_days_pref: '0,2,4' },
    dietary: { allergies: ['орехи', 'рыба'] },
    consent: { allowRawPhotos: true },
  });
  // The fallbacks show here: a null goal yields to the one passed in, a missing experience becomes
  // an empty text, and a consent that was not given is sent as "false".
  expect(photoAnalysisUpload('usr_1', profile, TYPED, 'Похудение')).toMatchObject({
    gender: 'female',
    height: '165',
    goals: 'Похудение',
    experience: '',
    allergies: 'орехи,рыба',
    training_days_pref: '0,2,4',
    allow_raw_photos: 'true',
    allow_dataset_use: 'false',
  });
});

// The second reply has no body, so its text is empty and the status number takes its place.
test('a refusal is told in its own words, or by its number', async () => {
  service.intercept('POST /upload-photos/', () => new Response('Проверь вес.', { status: 422 }));
  await expect(upload()).rejects.toThrow('Проверь вес.');
  service.intercept('POST /upload-photos/', () => new Response(null, { status: 502 }));
  await expect(upload()).rejects.toThrow('photo HTTP 502');
});

// The report still names `usr_solo` while `ward` is signed in. The empty request list proves that
// the refusal comes before anything is sent.
test("a report never goes out in another member's name", async () => {
  await signOut();
  await signIn(service, 'ward');
  await expect(upload()).rejects.toThrow('относится к другому аккаунту');
  expect(service.requests('POST /upload-photos/')).toEqual([]);
});
