/*
 * Damages one field at a time in a service answer and checks that the reader's result changes at
 * that field alone. The sound result supplies the paths to try, and each path is tried with null,
 * a text and an empty list.
 */
import type { JsonRecord } from '@/lib/read';
import { fieldsOf } from '@testing/fieldsOf';
import { startService } from '@testing/startService';
import { readDayReviewArchive } from './dayReviewArchive';
import { readDayReviewCard } from './dayReviewCard';

/**
 * Works on a deep copy, so each trial starts from the same body. All holders on the path must
 * exist.
 */
function withField(value: unknown, path: string[], field: unknown): unknown {
  const copy = structuredClone(value);
  const holder = path.slice(0, -1).reduce((inner, name) => inner[name] as JsonRecord, copy as JsonRecord);
  holder[path.at(-1)!] = field;
  return copy;
}

const fieldAt = (value: unknown, path: string[]) =>
  path.reduce((inner, name) => (inner as JsonRecord)[name], value);

test.each([
  ['card', 'GET /day-reviews/today', readDayReviewCard],
  ['archive', 'GET /day-reviews/archive?limit=3', readDayReviewArchive],
] as const)('a field of the %s that is wrong takes no other along', async (_name, call, read) => {
  jest.useFakeTimers({ now: new Date('2025-03-12T21:00:00') });
  const service = startService();
  await service.call('solo', 'POST /day-reviews/today', {
    ...{
      sleep_1_5: 4,
      mood_1_5: 4,
      energy_1_5: 4,
      hunger_1_5: 2,
      nutrition_logged_1_5: 5,
      day_control_1_5: 4,
    },
    ...{ self_hypothesis: 'resource', steps: 8200, target_steps: null, comment: 'Дорога' },
  });
  const { body } = await service.call('solo', call);
  const sound = read(body);
  // Without its list of days there is no archive at all.
  const paths = fieldsOf(sound).filter((path) => path.join() !== 'items' && fieldAt(body, path.slice(0, -1)));
  // Guards against a pass in which hardly any field was tried.
  expect(paths.length).toBeGreaterThan(100);

  const spread = paths.flatMap((path) =>
    [null, 'текст', []].flatMap((wrong) => {
      const damaged = read(withField(body, path, wrong));
      // Setting the field to 0 on both sides hides its own change, so any difference left lies
      // elsewhere. A list must also still be a list.
      const alone =
        JSON.stringify(withField(damaged, path, 0)) === JSON.stringify(withField(sound, path, 0)) &&
        Array.isArray(fieldAt(damaged, path)) === Array.isArray(fieldAt(sound, path));
      return alone ? [] : [`${path.join('.')} as ${JSON.stringify(wrong)}`];
    }),
  );
  // Comparing with an empty list makes a failure name each path and wrong value.
  expect(spread).toEqual([]);
});
