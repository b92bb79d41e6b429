import { SECOND_MS } from '@/lib/clock';
import { createNewestRun } from '@/lib/newestRun';
import { appState } from '@/platform/appState';
import { outdateSupplyPrograms } from '@/supply/snapshots/supplyProgramSnapshots';
import { createPaymentWatch } from '../payment/createPaymentWatch';
import type { CartParts } from './cartState';
import type { NativeCartOperation } from './nativeCartCommand';
import { type NativeCartPayment, readCartPayment } from './nativeCartRecords';

const CHECK_AGAIN_MS = 5 * SECOND_MS;

/** What has become of the order's payment. It is looked at whenever the member comes back, and then for a while. */
export function createCartPayments({ store, send }: CartParts) {
  const reads = createNewestRun();
  let isInFront = false;

  const watch = createPaymentWatch({
    isAwaited() {
      const { payment } = store.get();
      const canCome = payment?.payment_url || payment?.payment_status === 'pending';
      return isInFront && appState.isActive() && !!canCome && !payment.paid;
    },
    check: () => readPayment().catch(() => {}),
  });

  /** Answers may overtake each other, and may come for an order that is gone. That it is paid stays true. */
  async function ask(operation: NativeCartOperation & { order_id: string }, requestId?: string) {
    const read = reads.begin();
    const payment = readCartPayment(await send(operation, requestId));
    if (payment.paid) outdateSupplyPrograms();
    const { pending, payment: known } = store.get();
    const isOurs = pending?.orderId === operation.order_id && !known?.paid;
    if (isOurs && (read.isCurrent() || payment.paid)) store.patch({ payment });
    return payment;
  }

  async function readPayment(): Promise<NativeCartPayment | null> {
    const orderId = store.get().pending?.orderId;
    return orderId ? ask({ action: 'payment', order_id: orderId }) : null;
  }

  /** Never fails: the next reason to look comes soon enough. */
  async function follow() {
    await readPayment().catch(() => {});
    watch.begin('visible_awaiting_payment', CHECK_AGAIN_MS);
  }

  return {
    readPayment,
    follow,
    create: (orderId: string, requestId: string) =>
      ask({ action: 'create_payment', order_id: orderId }, requestId),
    /** For the moment before the bank's page opens. */
    expect: () => watch.begin('after_payment_link_opened', CHECK_AGAIN_MS),
    stop: watch.stop,

    isInFront: () => isInFront,
    enter() {
      isInFront = true;
      void follow();
    },
    leave() {
      isInFront = false;
      watch.stop();
    },
  };
}
