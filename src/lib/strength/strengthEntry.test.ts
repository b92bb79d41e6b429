import { closeStrengthScreen, resolveStrengthGoalQuickAction, strengthGoalRoute } from './strengthEntry';
import { normalizeStrengthGoal } from './strengthGoal';

const SETUP = '/strength-setup';
const CHECK = '/strength-assessment';
const GOAL = '/plan/strength';
const SET_UP = 'Настроить силовую цель';
const ACHIEVED = 'Силовая цель достигнута';

const entry = (state: string, action: string) => ({
  resolved_state: { entry: { version: 'strength_entry_v1', state, action } },
});
const check = (change = {}) => ({
  active_assessment: { assessment_id: 'a1', exercise_id: 'pullup', scheduled_ymd: '2025-01-07', ...change },
});
const observed = { observed_level: { reps: 8 } };

test.each([
  ['that the service calls ready', { enabled: false, ...entry('ready', 'goal') }, GOAL, 'Турник'],
  ['that the service calls achieved', entry('achieved', 'goal'), GOAL, ACHIEVED],
  ['that the service calls paused', entry('paused', 'setup'), SETUP, 'Силовая цель приостановлена'],
  ['that needs a check', entry('assessment_required', 'setup'), SETUP, 'Назначить проверку уровня'],
  ['that needs a set-up', { ...check(), ...entry('setup_required', 'setup') }, SETUP, SET_UP],
  ['that is achieved', { enabled: false, status: 'achieved' }, GOAL, ACHIEVED],
  ['achieved without repetitions', { status: 'achieved', goal_reps: 0 }, SETUP, ACHIEVED],
  ['that is paused', { status: 'paused', ...check() }, SETUP, SET_UP],
  ['that is switched off', { enabled: false, status: 'active', resolved_state: observed }, SETUP, SET_UP],
  ['with a check to repeat', check({ status: 'needs_repeat' }), CHECK, 'Проверочный день'],
  ['with a finished check', check({ status: 'completed' }), SETUP, SET_UP],
  ['with the check of another exercise', check({ exercise_id: 'weighted_dip' }), SETUP, SET_UP],
  ['with an observed level', { resolved_state: observed }, GOAL, 'Турник'],
  [
    'with a stated level of 0',
    { resolved_state: { ...observed, manual_current_level: { reps: 0 } } },
    SETUP,
    SET_UP,
  ],
])('a goal %s opens its screen under its title', (_which, fields, route, title) => {
  const goal = normalizeStrengthGoal({ enabled: true, exercise_id: 'pullup', goal_reps: 12, ...fields });
  expect(strengthGoalRoute(goal)).toBe(route);
  expect(resolveStrengthGoalQuickAction({ resolved: true, goal, activeTitle: 'Турник' }).title).toBe(title);
});

test('the quick action offers a set-up only once it is known that there is no goal', () => {
  const action = (resolved: boolean) => resolveStrengthGoalQuickAction({ resolved, goal: null });
  expect(action(false)).toEqual({ kind: 'loading', title: 'Силовая цель', ready: false });
  expect(action(true)).toEqual({ kind: 'setup', title: SET_UP, ready: true });
});

test.each([
  [['/plan', SETUP], ['/plan']],
  [[SETUP], ['/profile']],
])('closing the last screen of %j leaves %j', (opened, left) => {
  const history = [...opened];
  closeStrengthScreen({
    canGoBack: () => history.length > 1,
    back: () => history.pop(),
    replace: (route) => history.splice(-1, 1, route),
  });
  expect(history).toEqual(left);
});
