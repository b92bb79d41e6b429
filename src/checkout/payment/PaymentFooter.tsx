import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { payableText } from './amountTexts';
import { type ConfirmationState, paymentStateIn } from './createConfirmation';
import type { PromotionPanel } from './createPromotion';
import { formatPromotionAmount } from './promotionOffer';
import { TotalLine } from './TotalLine';

interface PaymentFooterProps {
  state: ConfirmationState;
  promotion: PromotionPanel;
  disabled: boolean;
  onPay: () => void;
}

/** The sum and the button that pays it, always together. */
export function PaymentFooter({ state, promotion, disabled, onPay }: PaymentFooterProps) {
  const { totalPayableRub, unresolvedText, paymentBlocked } = paymentStateIn(state);
  const { offer, blocked, busy, locked, error } = promotion;
  const fullTotal = totalPayableRub === null ? null : payableText(totalPayableRub);
  return (
    <>
      <TotalLine
        total={offer ? formatPromotionAmount(offer.amount_minor) : fullTotal}
        otherwise={unresolvedText}
        isSettled={!blocked}
      />
      {fullTotal === null && (
        <AppText variant="small" tone="muted">
          Вернитесь к выбору доставки и повторно выберите ПВЗ.
        </AppText>
      )}
      {blocked && !busy && (
        <AppText variant="small" tone="muted">
          {locked ? error : 'Сначала примените или уберите промокод.'}
        </AppText>
      )}
      <Button
        label={state.paying ? 'Подготавливаем оплату…' : 'Оплатить'}
        busy={state.paying}
        disabled={disabled || paymentBlocked || blocked}
        onPress={onPay}
      />
    </>
  );
}
