/*
 * Leads one card through a good reading, an outage and a refusal by swapping what its reader
 * answers between the steps.
 */
import { setAppActive } from '@/platform/appState.memory';
import { createDayCard } from './createDayCard';

/**
 * The message repeats the status, so the wording of a 503 failure is simply "503".
 */
const refusal = (status: number) => Object.assign(new Error(`${status}`), { status });

test('what a card shows stays while it is read anew and through an outage, but not beyond a refusal', async () => {
  // The card holds a closure over this variable, so a new assignment takes effect at its next
  // reading.
  let answer: () => Promise<string> = async () => 'Гречка';
  const card = createDayCard(
    () => answer(),
    (error) => String((error as Error).message),
  );
  const shown = () => {
    const state = card.answer.get();
    return [state.kind === 'ready' && state.value.value, card.news.get().message];
  };
  // Resolves after the promise callbacks already queued, by which time a reading that answers at
  // once is over.
  const settled = () => new Promise(setImmediate);
  const close = card.open();
  await settled();

  answer = () => Promise.reject(refusal(503));
  setAppActive(false);
  setAppActive(true);
  expect(shown()).toEqual(['Гречка', '']);
  await settled();
  expect(shown()).toEqual(['Гречка', '503']);

  answer = () => Promise.reject(refusal(403));
  await card.load('Сохранено.');
  expect(shown()).toEqual([null, 'Сохранено. 403']);
  answer = () => Promise.reject(refusal(503));
  await card.load();
  expect(shown()).toEqual([null, '503']);
  close();
});
