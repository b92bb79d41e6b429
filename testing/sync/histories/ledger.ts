import type { Who } from '../screens';

/** Why a change that was queued need not have been applied. */
export type Ending = 'shown as refused' | 'cancelled' | 'superseded' | 'left behind' | 'lapsed unseen';

export interface Change {
  /** Stands in every request id of the change. */
  readonly tag: string;
  readonly who: Who;
  readonly kind: string;
  /** Changes of one thing must arrive in the order in which they were made. */
  readonly thing: string;
  /** "asked": the app was killed before it said yes or no. */
  state: 'asked' | 'refused' | 'queued' | 'acknowledged';
  ending?: Ending;
  cancellations: number;
}

/** What the members did and were told, kept apart from the app so that it can be held against the service. */
export function createLedger() {
  const changes: Change[] = [];

  return {
    changes,
    /** The change that a request id, or a whole request, belongs to. */
    find: (text: string | null) => changes.find(({ tag }) => text?.includes(tag)),

    record(facts: Pick<Change, 'who' | 'kind' | 'thing'>): Change {
      const change: Change = {
        tag: `change-${changes.length + 1}-`,
        ...facts,
        state: 'asked',
        cancellations: 0,
      };
      changes.push(change);
      return change;
    },

    /** Signing out gives up what is unsent, and so does letting somebody else sign in. */
    leaveBehind(keptWho?: Who) {
      for (const change of changes) if (change.who !== keptWho) change.ending ??= 'left behind';
    },

    endingOf(change: Change): Ending | undefined {
      if (change.cancellations > 0) return change.ending ?? 'cancelled';
      const later = changes.slice(changes.indexOf(change) + 1);
      const isMarkedAgain = later.some(({ thing, state }) => thing === change.thing && state !== 'refused');
      return change.ending ?? (change.kind.endsWith('mark') && isMarkedAgain ? 'superseded' : undefined);
    },
  };
}
