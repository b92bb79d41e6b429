import { isFigure, readLenientNumber } from '@/lib/read';

interface PaymentInputs {
  /** The order's total, as it came. */
  enrollmentTotalRub: unknown;
  /** Without delivery. */
  targetContributionRub: unknown;
  isPickupPaymentFlow: boolean;
  paying: boolean;
  /** The total counts only together with the carrier's quote. */
  quoteRequired: boolean;
  quoteReady: boolean;
}

/** Which total is shown, and whether it can be paid: not while there is none. */
export function resolveSupplyConfirmationPaymentState({
  enrollmentTotalRub,
  targetContributionRub,
  isPickupPaymentFlow,
  paying,
  quoteRequired,
  quoteReady,
}: PaymentInputs) {
  const isQuoteMissing = quoteRequired && !quoteReady;
  const backendTotalPayableRub = !isQuoteMissing && isFigure(enrollmentTotalRub) ? enrollmentTotalRub : null;
  const contributionRub = isPickupPaymentFlow ? null : readLenientNumber(targetContributionRub);
  const totalPayableRub = backendTotalPayableRub ?? contributionRub;
  return {
    backendTotalPayableRub,
    totalPayableRub,
    unresolvedText: isQuoteMissing ? 'Итог доставки недоступен' : 'Итог недоступен',
    paymentBlocked: paying || totalPayableRub === null,
  };
}
