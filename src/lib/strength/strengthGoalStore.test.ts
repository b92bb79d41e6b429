import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { addDays, localToday } from '../localDay';
import { defaultStrengthGoal } from './strengthGoal';
import {
  clearStrengthGoal,
  completeStrengthAssessment,
  getActiveStrengthAssessment,
  getCachedStrengthGoal,
  getStrengthGoal,
  rescheduleStrengthAssessment,
  saveStrengthGoal,
  saveStrengthSetup,
} from './strengthGoalStore';

// Newcomers, so that the service has no goal for either.
const ANNA = 'anna@velmolab.example';
const BORIS = 'boris@velmolab.example';
const READ = 'GET /strength/goal/me';
const WRITE = 'PUT /strength/goal/me';

const squat = { enabled: true, exercise_id: 'squat_barbell', goal_weight_kg: 100, goal_reps: 5 } as const;
const noGoal = { configured: false, exercise_id: 'bench_barbell', goal_reps: null };

let service: TestService;
let annasKey: string;

const storedKeys = () => [...disk.entries.keys()].filter((key) => key.startsWith('velmo.strengthGoal'));
const goalOnService = async (who: string) => (await service.call(who, READ)).body.goal;

const setUp = (assessmentYmd = localToday()) =>
  saveStrengthSetup({
    goal: { ...defaultStrengthGoal(), ...squat },
    assessmentYmd,
    requestId: 'strength_setup_1',
  });

function complete(assessmentId: string, reps: number[]) {
  const sets = reps.map((actual_reps, index) => ({
    set_number: index + 1,
    actual_weight_kg: 70,
    actual_extra_weight_kg: null,
    actual_reps,
    reserve_reps: 2,
  }));
  return completeStrengthAssessment({
    assessmentId,
    sets,
    requestId: `strength_assessment_${reps.join('')}`,
  });
}

/** Lets the work run to its end, through the pause before a read's second attempt. */
async function offline<Result>(work: () => Promise<Result>) {
  network.online = false;
  const [result] = await Promise.all([work(), jest.advanceTimersByTimeAsync(1000)]);
  network.online = true;
  return result;
}

/** The phone has heard that the member has no goal; they then set one without a connection. */
async function setOffline() {
  await getStrengthGoal();
  await offline(() => saveStrengthGoal(squat));
}

beforeEach(async () => {
  jest.useFakeTimers({ now: new Date('2025-01-12T14:00') });
  service = startService();
  annasKey = `velmo.strengthGoal.v1:${(await signIn(service, ANNA)).user_id}`;
});

describe('the goal', () => {
  test('is saved to the service and can then be drawn without it', async () => {
    const saved = await saveStrengthGoal(squat);
    expect(saved).toMatchObject({ ...squat, configured: true, resolved_state: { entry: expect.anything() } });
    expect(await goalOnService(ANNA)).toMatchObject(squat);
    expect(storedKeys()).toEqual([annasKey]);

    expect(await getCachedStrengthGoal()).toEqual(saved);
    expect(await offline(getStrengthGoal)).toEqual(saved);
  });

  test('changed offline loses the service’s reading, and gives way to the service’s goal later', async () => {
    await saveStrengthGoal(squat);
    const changed = await offline(() => saveStrengthGoal({ goal_reps: 8 }));
    expect(changed).toMatchObject({ ...squat, goal_reps: 8, resolved_state: null });
    expect(await getCachedStrengthGoal()).toEqual(changed);
    expect(await getStrengthGoal()).toMatchObject({ goal_reps: 5 });
  });

  test.each([
    { status: 500 },
    { status: 429 },
    { status: 403, body: '<html>' },
    { lose: 'request' as const },
  ])('first set offline outlasts a push that meets %j, and the next read delivers it', async (fault) => {
    await setOffline();
    service.fault(WRITE, { ...fault, times: 1 });
    expect(await getStrengthGoal()).toMatchObject(squat);
    expect(await goalOnService(ANNA)).toMatchObject({ enabled: false });

    expect(await getStrengthGoal()).toMatchObject(squat);
    expect(await goalOnService(ANNA)).toMatchObject(squat);
  });

  test('that the service refuses is given up, and an empty one is never pushed', async () => {
    await setOffline();
    service.fault(WRITE, { status: 422 });
    expect(await getStrengthGoal()).toMatchObject(noGoal);
    await getStrengthGoal();
    expect(service.requests(WRITE)).toHaveLength(1);
  });

  test.each([undefined, '{"enabled":tr'])(
    'that could not be read is not saved over (copy: %p)',
    async (copy) => {
      await saveStrengthGoal(squat);
      disk.entries.delete(annasKey);
      if (copy) disk.entries.set(annasKey, copy);
      service.fault(READ, { status: 500, times: 2 });

      expect(await getStrengthGoal()).toMatchObject(noGoal);
      await expect(saveStrengthGoal({ goal_reps: 8 })).rejects.toThrow('strength_goal_unavailable');
      expect(await goalOnService(ANNA)).toMatchObject(squat);
    },
  );

  test('of a guest stays on the device and is nobody else’s', async () => {
    await signOut();
    await saveStrengthGoal(squat);
    expect(await getStrengthGoal()).toMatchObject(squat);
    await expect(setUp()).rejects.toThrow('user_auth_required');
    expect(service.attempts().filter(({ path }) => path.startsWith('/strength'))).toEqual([]);

    await signIn(service, BORIS);
    expect(await getStrengthGoal()).toMatchObject(noGoal);
  });

  test('is cleared for the member and the guest, not for others', async () => {
    for (const key of ['velmo.strengthGoal.v1', annasKey, 'velmo.strengthGoal.v1:7'])
      disk.entries.set(key, '{}');
    await clearStrengthGoal();
    expect(storedKeys()).toEqual(['velmo.strengthGoal.v1:7']);
  });

  test('reads as the default when its copy is damaged', async () => {
    disk.entries.set(annasKey, '{"enabled":tr');
    expect(await getCachedStrengthGoal()).toMatchObject(noGoal);
    expect(await offline(getStrengthGoal)).toMatchObject(noGoal);
  });

  test('cannot be saved on a full disk, but can still be set up and read', async () => {
    disk.before = ({ kind }) => (kind === 'set' ? Promise.reject(new Error('SQLITE_FULL')) : undefined);
    await expect(saveStrengthGoal(squat)).rejects.toThrow('SQLITE_FULL');
    expect(service.attempts(WRITE)).toEqual([]);
    expect(await setUp()).toMatchObject(squat);
    await expect(getStrengthGoal()).resolves.toBeDefined();
  });
});

describe('the level check', () => {
  test('is scheduled by the set-up, moved, repeated and passed', async () => {
    const today = localToday();
    const { active_assessment: check } = await setUp(addDays(today, 1));
    const id = check!.assessment_id;
    await expect(complete(id, [5, 5, 5])).rejects.toThrow('future');

    expect(await rescheduleStrengthAssessment(id, today)).toMatchObject({ scheduled_ymd: today });
    expect(await getActiveStrengthAssessment()).toMatchObject({
      assessment: { assessment_id: id },
      serverTodayYmd: today,
    });

    expect(await complete(id, [25, 5, 1])).toMatchObject({
      confirmed: false,
      goal: { active_assessment: { status: 'needs_repeat' } },
    });
    const { confirmed, goal } = await complete(id, [5, 5, 5]);
    expect(confirmed).toBe(true);
    expect(goal).toMatchObject({ active_assessment: null, resolved_state: { entry: { action: 'goal' } } });
    expect(await getCachedStrengthGoal()).toEqual(goal);
  });

  test.each([
    [409, { detail: { code: 'busy' }, code: 'outer' }, 'busy'],
    [409, { detail: ' busy ' }, 'busy'],
    [200, { ok: false, code: 'outer' }, 'outer'],
    [409, { detail: { message: 'Занято.' } }, 'strength_setup_failed'],
    [200, { ok: true }, 'strength_setup_failed'],
    [502, 'Bad Gateway', 'strength_setup_failed'],
  ])('fails to be set up when the answer is %i %j', async (status, body, message) => {
    service.fault('POST /strength/setup', { status, body });
    await expect(setUp()).rejects.toMatchObject({ message });
    expect(storedKeys()).toEqual([]);
  });

  test.each(['', '.', '..'])('with the id %p, which would change the path, is never sent', async (id) => {
    await expect(rescheduleStrengthAssessment(id, localToday())).rejects.toThrow('invalid_path_segment');
    await expect(complete(id, [5])).rejects.toThrow('invalid_path_segment');
    expect([...service.attempts('PUT /strength'), ...service.attempts('POST /strength')]).toEqual([]);
  });
});

describe('when Boris signs in while Anna waits', () => {
  async function handOverDuring<Result>(
    line: Parameters<TestService['hold']>[0],
    work: () => Promise<Result>,
  ) {
    const answer = service.hold(line);
    const working = work();
    await answer.arrived;
    await signIn(service, BORIS);
    answer.release();
    return working;
  }

  async function expectBorisHasNoGoal() {
    expect(await getCachedStrengthGoal()).toMatchObject(noGoal);
    expect(await getStrengthGoal()).toMatchObject(noGoal);
    expect(await goalOnService(BORIS)).toMatchObject({ enabled: false, goal_reps: null });
  }

  test('for her goal, he does not get it', async () => {
    await saveStrengthGoal(squat);
    expect(await handOverDuring(READ, getStrengthGoal)).toMatchObject(noGoal);
    await expectBorisHasNoGoal();
  });

  test('to push a goal set offline, it waits for her return', async () => {
    await setOffline();
    await handOverDuring(READ, getStrengthGoal);
    expect(service.attempts(WRITE)).toEqual([]);
    await expectBorisHasNoGoal();

    await signIn(service, ANNA);
    await getStrengthGoal();
    expect(await goalOnService(ANNA)).toMatchObject(squat);
  });

  test('at the start of a save, the save fails', async () => {
    await expect(handOverDuring(READ, () => saveStrengthGoal(squat))).rejects.toThrow('user_auth_required');
    await expectBorisHasNoGoal();
  });

  test.each([
    ['a save', WRITE, () => saveStrengthGoal(squat)],
    ['a set-up', 'POST /strength/setup', () => setUp()],
    [
      'a level check',
      'POST /strength/assessment',
      async () => complete((await setUp()).active_assessment!.assessment_id, [5, 5, 5]),
    ],
  ] as const)('for the answer to %s, it is hers alone', async (_what, line, work) => {
    await handOverDuring<unknown>(line, work);
    await expectBorisHasNoGoal();
    expect(await goalOnService(ANNA)).toMatchObject(squat);
  });
});
