/**
 * The one way a personal plan reaches a screen. The plan store and the service know nothing of edits that still
 * wait in the outbox, so a plan drawn straight from either would take the member's edit off the screen.
 */
import { keyValueStore } from '@/platform/keyValueStore';
import { errorFields, log } from '../log';
import { subscribeMutationOutbox } from '../mutationOutbox/events';
import type { MutationOperation } from '../mutationOutbox/operation';
import { projectPersonalPlanWithOutbox } from '../mutationOutbox/projection/personalPlan';
import { outboxKey } from '../mutationOutbox/storage/outboxKey';
import type { PlanPayload } from '../planStore/planPayload';
import { getPlanStoreState, subscribePlanStore } from '../planStore/planStore';
import type { PlanStoreState } from '../planStore/planStoreState';
import { createSerialQueue } from '../serialQueue';

export interface PaintedPlan {
  /** What to draw: `base` with the queued edits over it, or `base` itself when there are none. */
  plan: PlanPayload;
  base: PlanPayload;
  /** All of the member's operations, as read for this paint. */
  operations: MutationOperation[];
}

interface PlanPainterOptions {
  userId: string;
  /** May be told the same thing twice. */
  show: (painted: PaintedPlan) => void;
  fromStore?: (state: PlanStoreState) => PlanPayload | null;
}

/**
 * Shows the member's plan of the current week after every change of the plan store, and again after every event
 * of their outbox. A store without a plan shows nothing: taking a plan off the screen is the caller's decision.
 */
export function startPlanPainter({ userId, show, fromStore = ({ plan }) => plan }: PlanPainterOptions) {
  const turns = createSerialQueue();
  let base: PlanPayload | null = null;
  let waitingTurn: Promise<void> | null = null;
  let isStopped = false;

  async function takeTurn() {
    waitingTurn = null;
    if (!base || isStopped) return;
    const operations = await readOperations(userId);
    // The plan is taken after the wait: an acknowledged edit enters the store first and leaves the outbox second,
    // so the plan of a moment ago and the outbox of now could both be without it.
    if (base && !isStopped) show({ plan: projectPersonalPlanWithOutbox(base, operations), base, operations });
  }

  function repaint(): Promise<void> {
    return (waitingTurn ??= turns
      .run(takeTurn)
      .catch((error: unknown) => log.warn('The plan was not painted', errorFields(error))));
  }

  /** The store's plan unless one is given. Resolves when it, or a newer one, has been shown; never fails. */
  function paint(plan = fromStore(getPlanStoreState({ userId }))): Promise<void> {
    base = plan;
    return repaint();
  }

  const subscriptions = [
    subscribePlanStore({ userId }, () => void paint()),
    subscribeMutationOutbox((event) => void (event.user_id === userId && repaint())),
  ];

  function stop() {
    isStopped = true;
    subscriptions.forEach((unsubscribe) => unsubscribe());
  }

  return { paint, whenPainted: turns.settled, stop };
}

/** Most of the time there is no outbox at all, and a first drawing need not wait for its code. */
async function readOperations(userId: string): Promise<MutationOperation[]> {
  const mayHaveOutbox = await keyValueStore.get(outboxKey(userId)).then(Boolean, () => true);
  return mayHaveOutbox ? (await import('../mutationOutbox/runtime')).getMutationOutboxOperations(userId) : [];
}
