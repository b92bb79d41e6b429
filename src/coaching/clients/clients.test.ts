/*
 * Puts the coaching clients in front of a fake `send` that gives one fixed reply, so that only
 * their own work is tested. A table pairs each request with a reply that passes and with changes
 * that must make it fail. The other tests look at the paths, at the account a request goes out
 * for, and at how replies become records.
 */
import { createDataClient } from './createDataClient';
import { createFeedbackClient } from './createFeedbackClient';
import { createNutritionEditorClient } from './createNutritionEditorClient';
import { createWorkoutClient, type TrainingCommand } from './createWorkoutClient';
import { createWorkspaceClient } from './createWorkspaceClient';
import { profileRows } from './profileRows';

const DAY = '2026-03-02';

/**
 * All the clients share one mock, so `send` holds the calls of each in the order they were made.
 * The parameters aren't used by the reply; they give `mock.calls` its types, so that tests can
 * pick out the path or the expected user.
 */
function clientsAnswered(reply: unknown) {
  const send = jest.fn(async (_path: string, _body?: object, _expectedUser?: string) => reply);
  return {
    send,
    data: createDataClient(send),
    feedback: createFeedbackClient(send),
    nutrition: createNutritionEditorClient(send),
    workouts: createWorkoutClient(send),
    workspace: createWorkspaceClient(send),
  };
}

type Clients = ReturnType<typeof clientsAnswered>;

/**
 * `never` fits every command type, so one empty object serves all the saves in the table, where
 * only the replies matter.
 */
const command = {} as never;
/**
 * A reply that passes. Each fault in the table is laid over it, so a fault needs to name only the
 * field it spoils.
 */
const consent = {
  revision: 3,
  scopes: ['food.read'],
  document_text: 'Согласие',
  document_version: 'coaching_data_access_v1',
  link: { link_id: 'l1', trainer_id: 't1' },
};
/**
 * `editable` has to be exactly false: the table expects both true and a missing value to be
 * refused.
 */
const profile = {
  schema_version: 'coaching_profile_projection_v1',
  ward_id: 'w1',
  editable: false,
  basic: {},
  goal: {},
};
/**
 * Ward and day have to repeat what was asked for, or the reply belongs to another card.
 */
const wardDay = { ward_id: 'w1', day: DAY, access: {} };
/**
 * The diary's revision is text, so here the number 7 is the fault, while elsewhere it is the text.
 */
const diary = { day: DAY, items: [], revision: '7', can_edit: true };

/** A request, a reply that is accepted, and what makes it unsound. */
const CHECKS: [string, (clients: Clients) => Promise<unknown>, object, object[], string][] = [
  [
    'consent',
    ({ data }) => data.consent(),
    consent,
    [{ link: undefined }, { link: { link_id: 'l1', trainer_id: '' } }, { revision: '3' }, { scopes: null }],
    'Некорректный ответ сервера.',
  ],
  [
    'profile',
    ({ data }) => data.profile('w1'),
    profile,
    [{ ward_id: 'w2' }, { editable: undefined }, { editable: true }, { goal: null }],
    'Некорректный ответ сервера.',
  ],
  [
    'roster',
    ({ workspace }) => workspace.roster(DAY),
    { items: [] },
    [{ items: {} }],
    'Некорректная сводка.',
  ],
  [
    'detail',
    ({ workspace }) => workspace.detail('w1', DAY),
    wardDay,
    [{ day: '2026-03-03' }, { ward_id: 'w2' }, { access: undefined }],
    'Некорректная карточка.',
  ],
  [
    'workspace command',
    ({ workspace }) => workspace.save(command),
    { revision: 4 },
    [{ revision: 4.5 }, { revision: '4' }],
    'Сохранение не подтверждено.',
  ],
  [
    'workouts',
    ({ workouts }) => workouts.workouts(DAY, 'w1'),
    { items: [] },
    [{ items: undefined }],
    'Некорректный ответ сервера.',
  ],
  [
    'workout save',
    ({ workouts }) => workouts.save(command),
    { revision: 4, replayed: false },
    [{ revision: 3.5 }, { revision: '3' }, { replayed: undefined }],
    'Некорректный ответ сервера.',
  ],
  [
    'measurement',
    ({ workouts }) => workouts.measurement(command),
    { revision: 4, replayed: true },
    [{ replayed: 1 }],
    'Сохранение не подтверждено.',
  ],
  [
    'feedback',
    ({ feedback }) => feedback.read('w1', DAY),
    { items: [], can_edit: false },
    [{ can_edit: undefined }, { items: null }],
    'Не удалось загрузить обратную связь.',
  ],
  [
    'feedback save',
    ({ feedback }) => feedback.save(command),
    { revision: 4 },
    [{ revision: '4' }],
    'Сохранение не подтверждено.',
  ],
  [
    'diary',
    ({ nutrition }) => nutrition.day(DAY),
    diary,
    [{ day: '2026-03-03' }, { revision: 7 }, { can_edit: null }],
    'Дневник недоступен.',
  ],
  ['foods', ({ nutrition }) => nutrition.search('рис'), { items: [] }, [{ items: 0 }], 'Каталог недоступен.'],
  [
    'diary save',
    ({ nutrition }) => nutrition.save(command, 'w1'),
    { revision: '8', replayed: false },
    [{ revision: 8 }, { replayed: undefined }],
    'Сохранение не подтверждено.',
  ],
];

// Null is tried first, then each fault. Spreading `{ link: undefined }` over the sound reply
// overrides the key, which makes it as good as absent.
test.each(CHECKS)('%s: an unsound reply is no success', async (_name, ask, sound, faults, message) => {
  await expect(ask(clientsAnswered(sound))).resolves.toBeDefined();
  for (const reply of [null, ...faults.map((fault) => ({ ...sound, ...fault }))]) {
    // The catch turns the rejection into a value. Should the call succeed by mistake, its result
    // lands here instead and the comparison with the error fails.
    const error: unknown = await ask(clientsAnswered(reply)).catch((thrown: unknown) => thrown);
    expect(error).toEqual(new Error(message));
    // A status would make it look like an answer from the service, and a change waiting on the
    // phone would no longer be treated as unanswered.
    expect(error).not.toHaveProperty('status');
  }
});

test('addresses: every key is sent, and what a member typed is encoded', async () => {
  // One reply with both `items` and `can_edit` satisfies the roster, the catalogue, the templates
  // and the feedback alike.
  const { send, workouts, workspace, feedback, data } = clientsAnswered({ items: [], can_edit: false });
  await workspace.roster(DAY);
  await workouts.catalog('жим', 20);
  await workouts.templates();
  await feedback.read('a/b+c', DAY);
  // This reply is no sound profile, so the call rejects. Its path has been recorded by then, and
  // nothing else is wanted here.
  await data.profile('a/b').catch(() => {});
  // Empty values such as `q=` and `after=` stay in the query. A slash within an id becomes %2F, so
  // "a/b" remains one segment of the path.
  expect(send.mock.calls.map(([path]) => path)).toEqual([
    `workspace/roster?day=${DAY}&q=&after=`,
    'exercises/catalog?q=%D0%B6%D0%B8%D0%BC&offset=20&limit=20&group=',
    'templates?offset=0',
    `workspace/feedback?ward_id=a%2Fb%2Bc&day=${DAY}`,
    'wards/a%2Fb/profile',
  ]);
});

// The first row has both keys, and `workout_id` is null: the presence of that key decides, not its
// value, and it comes before `template_id`.
test.each([
  [{ workout_id: null, template_id: 't' }, 'workouts'],
  [{ template_id: 't' }, 'templates'],
  [{ exercise_id: 'e' }, 'exercises'],
])('the training command %j goes to %s', async (fields, path) => {
  const { send, workouts } = clientsAnswered({ revision: 1, replayed: false });
  await workouts.save(fields as unknown as TrainingCommand);
  expect(send).toHaveBeenCalledWith(path, fields);
});

test("a diary command goes out for its owner, a member's own reads for whoever is signed in", async () => {
  // One reply for both calls: it has the fields of a diary day and, with `replayed`, those of a
  // receipt.
  const { send, nutrition } = clientsAnswered({ ...diary, replayed: false });
  await nutrition.save(command, 'anna');
  await nutrition.day(DAY);
  expect(send.mock.calls.map(([, , expectedUser]) => expectedUser)).toEqual(['anna', undefined]);
});

test("an exercise that can't be read doesn't move the sets of a report to its neighbour", async () => {
  const set = { reps: 10, load_kg: 40 };
  // The report refers to exercises by position. The unreadable one at 0 must keep its place as an
  // exercise without sets; if it were dropped, "Жим" would move from 1 to 0 and the reported set
  // would point past the end. The empty set in the report has no position and is left out.
  const workout = {
    workout_id: 'x',
    snapshot: [null, { exercise: { name: 'Жим' }, sets: [set] }],
    report: { revision: 2, status: 'partial', sets: [{ exercise_index: 1, set_index: 0, ...set }, {}] },
  };
  const { workspace } = clientsAnswered({ ...wardDay, workouts: [workout], targets: { kcal: 2000 } });
  const { workouts, targets, actual } = await workspace.detail('w1', DAY);
  const exercise = expect.objectContaining({ name: 'Жим' });
  // Figures that the reply doesn't mention come out as null, in the plan and in the report alike.
  const planned = { reps: 10, seconds: null, load_kg: 40, rir: null, rest_seconds: null };
  expect(workouts).toMatchObject([
    {
      snapshot: [{ sets: [] }, { exercise, sets: [planned] }],
      report: { sets: [{ exercise_index: 1, set_index: 0, ...planned }] },
    },
  ]);
  // Targets with calories alone count as unknown altogether, just like the `actual` that the reply
  // lacks.
  expect([targets, actual]).toEqual([null, null]);
});

test('a search gives foods that are ready to eat and have four known figures', async () => {
  const per100 = { kcal: 100, protein: 1, fat: 1, carbs: 1 };
  const names = ['Рис отварной', 'Рис сырой', 'Гречка (сухая)', 'Сухие сливки'];
  const { nutrition } = clientsAnswered({
    items: [
      ...names.map((name, id) => ({ id: String(id), name, per100 })),
      { id: 'a', name: 'Без состава' },
      { id: 'b', name: 'Текстом', per100: { ...per100, kcal: '100' } },
      { id: 'c', name: 'Овсянка', per100, method: ' RAW ' },
    ],
  });
  // Two fall out by name, "a" for want of figures, "b" because its calories are text, and "c" by
  // its method, where capitals and spaces don't matter. "Сухие сливки" stays, although its name
  // has the word for dry in it.
  expect((await nutrition.search('')).map(({ name }) => name)).toEqual(['Рис отварной', 'Сухие сливки']);
});

test("a ward's profile: zero is a value, an unknown goal is shown as it is", () => {
  // Height 0 is printed, while the empty weight counts as not given.
  const basic = { gender: 'F', age: 34, height: 0, weight: '' };
  expect(profileRows({ basic, goal: { goal: 'sprint' } })).toEqual([
    ['Пол', 'Женский'],
    ['Возраст', '34'],
    ['Рост', '0 см'],
    ['Вес', 'Не указано'],
    ['Цель', 'sprint'],
  ]);
});
