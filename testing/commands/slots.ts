import type { SlotRules } from '@/coaching/commands/createCommandSlot';

export interface Change {
  request_id: string;
  owner: string;
  /** Such as the workout that is reported. */
  thing: number;
}

export type Rules = Omit<SlotRules<Change, unknown, string[]>, 'send'> & {
  scope?: string[];
  /** Its client names the sender; the others go out with the token of whoever is signed in. */
  isSentAsOwner?: boolean;
  /** Made only when nothing waits. */
  isBuiltLate?: boolean;
};

const isSame = (waiting: Change, given: Change) => JSON.stringify(waiting) === JSON.stringify(given);

/** One of each kind that the app has. */
export const SLOTS = {
  report: {
    key: 'coaching.report.pending.v1.',
    standsFor: (waiting, given) => waiting.thing === given.thing,
    finalStatuses: [409, 422],
  },
  feedback: {
    key: 'coaching.feedback.',
    scope: ['ward', '2026-03-11'],
    finalStatuses: [400, 401, 403, 409, 422],
  },
  weekly: { key: 'coaching.weekly.pending.', isBuiltLate: true, finalStatuses: [400, 403, 409, 422] },
  alias: {
    key: 'coaching.alias.pending.v1.',
    scope: ['ward'],
    finalStatuses: [400, 401, 403, 404, 409, 412, 422],
  },
  training: {
    key: 'coaching.training.pending.v1.',
    isWrapped: true,
    standsFor: isSame,
    finalStatuses: [400, 403, 404, 409, 412, 422],
  },
  schedule: {
    key: 'coaching.schedule.pending.v1.',
    isWrapped: true,
    maxChars: 6000,
    isBusyByOwner: true,
    isSentAsOwner: true,
    standsFor: isSame,
    finalStatuses: [400, 403, 404, 409, 422],
  },
  food: {
    key: 'coaching.food.v1.',
    isSecret: true,
    isSentAsOwner: true,
    standsFor: (waiting, given) => waiting.request_id === given.request_id,
    finalStatuses: [400, 403, 404, 409, 412, 422],
  },
} satisfies Record<string, Rules>;

export type SlotName = keyof typeof SLOTS;

export const SLOT_NAMES = Object.keys(SLOTS) as SlotName[];

export const rulesOf = (name: SlotName): Rules => SLOTS[name];
