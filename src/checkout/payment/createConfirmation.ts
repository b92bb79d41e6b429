import { SECOND_MS } from '@/lib/clock';
import { createStore } from '@/lib/createStore';
import { refusalText } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { ownIdentity } from '@/lib/session/authSession';
import { watchMember } from '@/lib/session/memberTurn';
import { appState } from '@/platform/appState';
import type { SupplyEnrollment } from '@/supply/records/supplyEnrollment';
import { outdateSupplyPrograms } from '@/supply/snapshots/supplyProgramSnapshots';
import { type CheckReason, createPaymentWatch } from './createPaymentWatch';
import { createPromotion } from './createPromotion';
import { createSupplyPayment } from './createSupplyPayment';
import type { TypedRecipient } from './deliveryRecipient';
import {
  type EnrollmentQuota,
  fetchEnrollment,
  fetchEnrollmentQuota,
  fetchPaymentStatus,
} from './paymentClient';
import { resolveSupplyConfirmationPaymentState } from './paymentState';

export interface ConfirmationState {
  content:
    { kind: 'loading' } | { kind: 'failed'; text: string } | { kind: 'ready'; enrollment: SupplyEnrollment };
  quota: EnrollmentQuota | null;
  recipient: TypedRecipient;
  paying: boolean;
}

export type Confirmation = ReturnType<typeof createConfirmation>;

/** The bank's page is in front by then. */
const FIRST_CHECK_MS = 1.5 * SECOND_MS;

const enrollmentIn = ({ content }: ConfirmationState) =>
  content.kind === 'ready' ? content.enrollment : null;

export const statusOf = (enrollment: SupplyEnrollment | null) => enrollment?.status.toLowerCase() ?? '';

export const isActiveOrder = (enrollment: SupplyEnrollment | null) => statusOf(enrollment) === 'active';

export function paymentStateIn(state: ConfirmationState) {
  const enrollment = enrollmentIn(state);
  const carrier = enrollment?.delivery_pickup_point_snapshot?.carrier_code.toLowerCase();
  const quoteRequired = enrollment?.delivery_option.id.toLowerCase() === 'ozon_pickup' || carrier === 'ozon';
  return resolveSupplyConfirmationPaymentState({
    enrollmentTotalRub: enrollment?.total_payable_rub,
    targetContributionRub: enrollment?.target_contribution_rub,
    isPickupPaymentFlow: enrollment?.delivery_mode === 'pickup_point',
    paying: state.paying,
    quoteRequired,
    quoteReady: !quoteRequired || !!enrollment?.delivery_quote_snapshot,
  });
}

/** One order on its way to the payment, and until the money has come. `openShipments` takes the screen's place. */
export function createConfirmation(enrollmentId: string, { openShipments }: { openShipments: () => void }) {
  const store = createStore<ConfirmationState>({
    content: { kind: 'loading' },
    quota: null,
    recipient: { fullName: '', phone: '' },
    paying: false,
  });
  const loads = createNewestRun();
  const promotion = createPromotion(enrollmentId);
  let userId = '';
  let isInFront = false;
  let wasLinkOpened = false;
  let isCartInDoubt = false;
  let isPaid = false;

  const watch = createPaymentWatch({
    isAwaited() {
      const enrollment = enrollmentIn(store.get());
      const isWaiting = wasLinkOpened || isCartInDoubt || statusOf(enrollment) === 'awaiting_payment';
      return isInFront && appState.isActive() && isWaiting && !isActiveOrder(enrollment) && !isPaid;
    },
    check: refreshPaymentStatus,
  });

  const payment = createSupplyPayment({
    enrollmentId,
    promotion,
    read: () => ({
      userId,
      recipient: store.get().recipient,
      isPickupPaymentFlow: enrollmentIn(store.get())?.delivery_mode === 'pickup_point',
      backendTotalPayableRub: paymentStateIn(store.get()).backendTotalPayableRub,
    }),
    setPaying: (paying) => store.patch({ paying }),
    onPriceChange(totalRub) {
      const enrollment = enrollmentIn(store.get());
      if (enrollment) show({ ...enrollment, total_payable_rub: totalRub });
    },
    // Counts also when the link doesn't open: the payment exists, and may be paid from elsewhere.
    onLinkOpening: () => (wasLinkOpened = true),
    onLinkOpened() {
      watch.begin('after_payment_link_opened', FIRST_CHECK_MS);
      return loadEnrollment();
    },
    onRefusal(code) {
      // An order that is open in the cart can only be paid there.
      if (isCartInDoubt && code === 'payment_intent_in_progress') return loadEnrollment();
      watch.begin('visible_awaiting_payment');
    },
  });

  /** Of the service's records the latest counts, whichever request has brought it. */
  function show(enrollment: SupplyEnrollment) {
    const previous = enrollmentIn(store.get());
    store.patch({ content: { kind: 'ready', enrollment } });
    const isActive = isActiveOrder(enrollment);
    if (previous && isActiveOrder(previous) === isActive) return;
    void promotion.restore(userId, isActive);
    if (isActive) void loadQuota();
  }

  async function loadQuota() {
    const isSameMember = watchMember();
    const quota = await fetchEnrollmentQuota(userId, enrollmentId);
    if (isSameMember()) store.patch({ quota });
  }

  /** Never fails. */
  async function loadEnrollment() {
    const fail = (text: string) => store.patch({ content: { kind: 'failed', text } });
    if (!enrollmentId) return fail('Не передан номер заявки');
    const run = loads.begin();
    isCartInDoubt = false;
    store.patch({ content: { kind: 'loading' }, quota: null });
    try {
      // One failed reading of the session must not cost the screen a member that it knows.
      userId = (await ownIdentity()) || userId;
      const enrollment = await fetchEnrollment(userId, enrollmentId, run.signal);
      if (!run.isCurrent()) return;
      show(enrollment);
      // The money may have come before the first check.
      if (wasLinkOpened && isActiveOrder(enrollment)) noticePayment();
      redirectAfterSuccessfulPayment();
      watch.begin('visible_awaiting_payment');
    } catch (error) {
      if (run.isCurrent()) fail(refusalText(error, 'Не удалось загрузить участие'));
    }
  }

  function noticePayment() {
    isPaid = true;
    outdateSupplyPrograms();
  }

  async function refreshPaymentStatus(reason: CheckReason) {
    const isSameMember = watchMember();
    const answer = await fetchPaymentStatus(userId, enrollmentId, reason);
    if (!answer || !isSameMember()) return;
    if (answer.isPaid) noticePayment();
    // A record that is being loaded is about to be shown, with a form of its own.
    if (answer.enrollment && store.get().content.kind !== 'loading') show(answer.enrollment);
    redirectAfterSuccessfulPayment();
  }

  /** Only from this screen: the member may be reading another one, and is taken on when they return. */
  function redirectAfterSuccessfulPayment() {
    if (!isPaid || !isInFront) return;
    leave();
    openShipments();
  }

  function leave() {
    isInFront = false;
    watch.stop();
    payment.abandon();
  }

  /** From the bank's page, or from anywhere else. What was asked for on leaving the app may never be answered. */
  function comeBack() {
    if (store.get().content.kind === 'loading') void loadEnrollment();
    watch.begin('app_returned_active');
  }

  function subscribe(listener: () => void): () => void {
    const stops = [
      store.subscribe(listener),
      appState.subscribe((active) => (active ? comeBack() : watch.stop())),
    ];
    return () => stops.forEach((stop) => stop());
  }

  return {
    promotion,
    get: store.get,
    subscribe,
    loadEnrollment,
    changeRecipient: (recipient: TypedRecipient) => store.patch({ recipient }),

    /** Nobody can tell whether the cart has this order, which may be paid there. */
    doubtCart() {
      isCartInDoubt = true;
      watch.begin('visible_awaiting_payment');
    },

    handlePay() {
      const { blocked, offer } = promotion.get();
      if (blocked || isPaid || paymentStateIn(store.get()).paymentBlocked) return;
      if (offer) promotion.lock();
      void payment.paySupply();
    },

    /** Whenever the screen comes into view, and when it leaves it. */
    enter() {
      isInFront = true;
      redirectAfterSuccessfulPayment();
      watch.begin('visible_awaiting_payment');
    },
    leave,

    /** For when the screen goes for good. */
    close() {
      leave();
      loads.cancel();
      promotion.close();
    },
  };
}
