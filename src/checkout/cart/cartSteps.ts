import { cartRecipient, type CartState } from './cartState';

/** What the member sees of the sum, and what can be pressed. From every state something leads on. */
export function cartSteps(state: CartState) {
  const { restoring, quoting, acting, pending, quote, offer, payment, accepted, error } = state;
  const busy = quoting || acting;
  const isPaid = payment?.paid === true;
  const isOpen = !isPaid && !busy;
  const isRestoring = restoring && !error;
  return {
    busy,
    isPaid,
    /** Quantity, recipient and code are those of an order, or may turn out to be. */
    isLocked: restoring || pending !== null,
    totalMinor: offer?.amount_minor ?? quote?.total_payable_minor ?? null,
    /** Whether the total comes without the member doing anything. */
    isReckoning: busy || isRestoring || (!pending && !error && cartRecipient(state) !== null),
    canPay: isOpen && offer !== null && accepted,
    canPrepare: isOpen && offer === null && !restoring && (pending !== null || quote !== null),
    canRetryQuote: isOpen && !pending && !isRestoring,
    canCheckPayment: isOpen && !!pending?.orderId,
    canCancel: isOpen && pending !== null,
    canChangeDelivery: isOpen && !pending,
  };
}
