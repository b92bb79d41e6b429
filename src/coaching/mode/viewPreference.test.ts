import { createViewPreferenceStore } from './viewPreference';

const KEY = 'coaching-view:v1:anna';

function start(stored?: string) {
  const entries = new Map(stored === undefined ? [] : [[KEY, stored]]);
  const texts = {
    get: jest.fn(async (key: string) => entries.get(key) ?? null),
    set: jest.fn(async (key: string, text: string) => void entries.set(key, text)),
  };
  return { entries, texts, views: createViewPreferenceStore(texts) };
}

test.each([
  ['personal', 'personal'],
  ['', 'coached'],
  [undefined, 'coached'],
])('the stored text %p reads as %s', async (stored, view) => {
  const { views } = start(stored);
  await views.load('anna');
  expect(views.get('anna')).toBe(view);
});

test('a choice made while the stored one is read wins, and of two quick choices the later is stored', async () => {
  const { views, texts, entries } = start('coached');
  const load = views.load('anna');
  texts.set.mockRejectedValueOnce(new Error('disk I/O error'));
  const first = views.select('anna', 'coached');
  const second = views.select('anna', 'personal');
  await expect(first).rejects.toThrow();
  await Promise.all([load, second]);
  expect([views.get('anna'), entries.get(KEY)]).toEqual(['personal', 'personal']);
});

test('a reading that fails is tried again', async () => {
  const { views, texts } = start('personal');
  texts.get.mockRejectedValueOnce(new Error('disk I/O error'));
  await expect(views.load('anna')).rejects.toThrow();
  await views.load('anna');
  expect(views.get('anna')).toBe('personal');
});
