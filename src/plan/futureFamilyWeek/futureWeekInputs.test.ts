/*
 * Checks which family states let a next week be looked for, and when the current week may be built
 * on. The base state has the viewer anna in a family owned by boris. A case spoils one part of it
 * and then looks either at `enabled` or at the source week fields.
 */
import { fenceOf } from '@/lib/family/familyDependencyFence.fixture';
import { weekOf } from './store/futureWeek.fixture';
import type { JsonRecord } from '@/lib/read';
import { familyContextOf } from './futureWeekInputs';

const active = (...ids: string[]) => ids.map((user_id) => ({ user_id, status: 'active' }));

/**
 * `family` is spread inside `familyState.family`, so a `viewer` given there stands beside the
 * outer viewer anna and contradicts it, while `state` replaces whole top-level fields.
 */
const contextOf = (family: JsonRecord, state = {}) =>
  familyContextOf({
    apiPlan: { user_id: 'anna' },
    familyState: {
      has_family: true,
      viewer: { user_id: 'anna' },
      family: { group: { id: 'fam', owner_user_id: 'boris' }, members: active('boris', 'anna'), ...family },
    },
    familyWeek: weekOf(),
    isFamilyWeekCurrent: true,
    ...state,
  });

test("the family's current week says which week comes next", () => {
  expect(contextOf({})).toMatchObject({ enabled: true, sourceWeekIndex: 5, minimumFence: fenceOf(5) });
});

test.each([
  ['without the viewer', { members: active('boris', 'vera') }],
  ['without its owner', { members: active('anna', 'vera') }],
  ['with a member who has no id', { members: active('anna', 'boris', '') }],
  ['with a member twice', { members: active('anna', 'boris', 'boris') }],
  ['that names another viewer', { viewer: { user_id: 'boris' } }],
])('a family %s gets no week ahead', (_, family) => {
  expect(contextOf(family).enabled).toBe(false);
});

test.each([
  ['that is not of today', { isFamilyWeekCurrent: false }],
  ['of another family', { familyWeek: weekOf({ family_id: 'other' }) }],
  ["beside another member's plan", { apiPlan: { user_id: 'boris' } }],
])('a current week %s is not built on', (_, state) => {
  // Distrust of the current week leaves the family enabled, since a week that was handed over
  // earlier can still be shown without it.
  expect(contextOf({}, state)).toMatchObject({ enabled: true, sourceWeekStartYmd: null, minimumFence: null });
});
