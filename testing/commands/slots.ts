/*
 * Describes the app's command slots as data and builds changes that fit them. A caller picks a
 * `SlotName`, reads its entry through `factsOf`, gets the real slot from `load`, and makes a
 * change for it with `changeOf`. The app's modules are imported inside `load`, so a slot belongs
 * to the life of the app in which it was asked for, and reading the facts alone starts nothing.
 */
import type { CommandSlot } from '@/coaching/commands/createCommandSlot';

export interface Change {
  request_id: string;
  owner: string;
  /** Such as the workout that is reported. */
  thing: number;
}

export type Slot = CommandSlot<Change, unknown, string[]>;

export interface SlotFacts {
  key: string;
  isSecret?: boolean;
  /**
   * Spread after the owner wherever the slot is opened, so the order of the parts counts. Stage.ts
   * takes a missing scope for an empty one.
   */
  scope?: string[];
  /** With these the service refuses a change for good. */
  finalStatuses: number[];
  /** Made only when nothing waits. */
  isBuiltLate?: boolean;
  /** What the slot looks for in a command besides its `request_id`. */
  fields?: (owner: string, thing: number) => object;
  /** The slot as the app has declared it, from the modules of the app's present life. */
  load: () => Promise<object>;
}

/**
 * Stands both in the scopes and in the fields below, so that a change names the same ward as the
 * scope it is kept under. The two must change together.
 */
const WARD = 'ward';
const DAY = '2026-03-11';

/** All that the app has, but for the directory's, whose commands are of another form. */
const SLOTS = {
  report: {
    key: 'coaching.report.pending.v1.',
    finalStatuses: [409, 422],
    // The owner is the ward here, and `thing` shows in the command: thing 1 gives the workout_id
    // "workout 1".
    fields: (owner, thing) => ({ kind: 'report', ward_id: owner, workout_id: `workout ${thing}` }),
    // The slot is a property of the delivery here, whereas the entries below load the exported
    // object itself.
    load: async () => (await import('@/coaching/training/reportDelivery')).nativeReportDelivery.slot,
  },
  feedback: {
    key: 'coaching.feedback.',
    scope: [WARD, DAY],
    finalStatuses: [400, 401, 403, 409, 422],
    // Takes nothing from `thing`, so two changes of one owner differ just in `request_id` and in
    // the `thing` that `changeOf` adds.
    fields: () => ({ ward_id: WARD, day: DAY }),
    load: async () => (await import('@/coaching/food/feedbackDelivery')).feedbackDelivery,
  },
  targets: {
    key: 'coaching.targets.pending.',
    scope: [WARD],
    finalStatuses: [400, 401, 403, 409, 422],
    fields: () => ({ kind: 'targets', ward_id: WARD }),
    load: async () => (await import('@/coaching/food/wardTargets')).targetsDelivery,
  },
  measurement: {
    key: 'coaching.measurement.pending.',
    isBuiltLate: true,
    finalStatuses: [400, 401, 403, 409, 422],
    // Thing 0 weighs 70 and thing 1 weighs 71, so two changes for the same day can still be told
    // apart by their values.
    fields: (_owner, thing) => ({ measurement_day: DAY, values: { weight: 70 + thing } }),
    load: async () => (await import('@/coaching/progress/measurementDelivery')).deliverMeasurement,
  },
  weekly: {
    key: 'coaching.weekly.pending.',
    isBuiltLate: true,
    finalStatuses: [400, 403, 409, 422],
    fields: (_owner, thing) => ({ values: { weight: 70 + thing } }),
    load: async () => (await import('@/coaching/progress/weeklyReportDelivery')).deliverWeekly,
  },
  food: {
    key: 'coaching.food.v1.',
    isSecret: true,
    finalStatuses: [400, 403, 404, 409, 412, 422],
    // Has no `fields`, so a change for it consists of `request_id`, `owner` and `thing` alone.
    load: async () => (await import('@/coaching/commands/secureQueues')).foodQueue,
  },
  bank: {
    key: 'coaching.bank.v1.',
    isSecret: true,
    finalStatuses: [400, 403, 404, 409, 412, 422],
    load: async () => (await import('@/coaching/commands/secureQueues')).bankQueue,
  },
  shareReturn: {
    key: 'coaching.return.v1.',
    isSecret: true,
    finalStatuses: [400, 403, 404, 409, 412, 422],
    load: async () => (await import('@/coaching/commands/secureQueues')).returnQueue,
  },
  research: {
    key: 'coaching.research.v1.',
    isSecret: true,
    finalStatuses: [400, 403, 404, 409, 412, 422],
    load: async () => (await import('@/coaching/commands/secureQueues')).researchQueue,
  },
  access: {
    key: 'coaching.access.',
    finalStatuses: [400, 401, 403, 409, 422],
    load: async () => (await import('@/trainer/access/accessConsent')).accessDelivery,
  },
  alias: {
    key: 'coaching.alias.pending.v1.',
    scope: [WARD],
    finalStatuses: [400, 401, 403, 404, 409, 412, 422],
    fields: () => ({ kind: 'alias', ward_id: WARD, base_revision: 1 }),
    load: async () => (await import('@/trainer/wards/aliasDelivery')).aliasDelivery,
  },
  termination: {
    key: 'coaching.end.pending.v1.',
    scope: [WARD],
    finalStatuses: [400, 401, 403, 404, 409, 412, 422],
    fields: () => ({ action: 'disconnect', base_revision: 1, reason: 'Переезд' }),
    load: async () => (await import('@/trainer/wards/wardTerminationDelivery')).wardTerminationDelivery,
  },
  role: {
    key: 'coaching.role.pending.v1.',
    finalStatuses: [400, 401, 403, 404, 409, 412, 422],
    fields: () => ({ action: 'activate', base_revision: 1 }),
    load: async () => (await import('@/trainer/role/roleDelivery')).roleDelivery,
  },
  review: {
    key: 'coaching.review.pending.v1.',
    finalStatuses: [400, 403, 404, 409, 422],
    fields: (_owner, thing) => ({ trainer_id: `trainer ${thing}` }),
    load: async () => (await import('@/trainer/reviews/reviewDelivery')).reviewDelivery,
  },
  training: {
    key: 'coaching.training.pending.v1.',
    finalStatuses: [400, 403, 404, 409, 412, 422],
    fields: (_owner, thing) => ({ workout_id: `workout ${thing}`, base_revision: 1 }),
    load: async () => (await import('@/trainer/editor/trainingDelivery')).trainingDelivery,
  },
  schedule: {
    key: 'coaching.schedule.pending.v1.',
    finalStatuses: [400, 403, 404, 409, 422],
    fields: () => ({ day: DAY }),
    load: async () => (await import('@/trainer/calendar/scheduleDelivery')).scheduleDelivery,
  },
} satisfies Record<string, SlotFacts>;

/**
 * The names stay exact because SLOTS is checked with `satisfies`; an annotation as a Record would
 * widen them to string.
 */
export type SlotName = keyof typeof SLOTS;

/**
 * In the order of declaration. The histories draw their slots from this list, so moving an entry
 * changes what a given seed of fast-check yields.
 */
export const SLOT_NAMES = Object.keys(SLOTS) as SlotName[];

/**
 * The return type widens the entry to `SlotFacts`, which lets a caller read an optional field such
 * as `scope` on a name whose entry leaves it out.
 */
export const factsOf = (name: SlotName): SlotFacts => SLOTS[name];

/**
 * The slot's own fields are spread first, so they can't replace the three that follow. Number 7
 * gives the id 00000007-0000-4000-8000-000000000000. Stage.ts looks for this very form in what is
 * stored, with eight digits in front, so a number has to stay below 100000000.
 */
export const changeOf = (name: SlotName, number: number, owner: string, thing: number): Change => ({
  ...factsOf(name).fields?.(owner, thing),
  request_id: `${String(number).padStart(8, '0')}-0000-4000-8000-000000000000`,
  owner,
  thing,
});
