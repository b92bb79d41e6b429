import { View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Checkbox } from '@/ui/Checkbox';
import { Notice } from '@/ui/Notice';
import { useLargeText } from '@/ui/useLargeText';
import { openShipments } from '../payment/openShipments';
import { formatPromotionAmount as cartMoney } from '../payment/promotionOffer';
import { TotalLine } from '../payment/TotalLine';
import { cartSteps } from './cartSteps';
import type { CartState } from './cartState';
import type { CartCheckout } from './createCartCheckout';

interface CartFooterProps {
  checkout: CartCheckout;
  state: CartState;
}

/** The sum, what it depends on, and the one button that leads on. */
export function CartFooter({ checkout, state }: CartFooterProps) {
  const steps = cartSteps(state);
  const { offer, pending, acting, accepted, error } = state;
  const largeText = useLargeText();
  if (steps.isPaid) {
    return <Button label="Мои доставки" onPress={openShipments} />;
  }
  return (
    <>
      {!!error && <Notice kind="error" text={error} />}
      {/* In large letters the sum on the button has to do. */}
      {!(offer && largeText) && <CartTotal state={state} />}
      {offer && (
        <Checkbox
          label="Принимаю условия участия"
          checked={accepted}
          disabled={steps.busy}
          onChange={checkout.setAccepted}
        />
      )}
      {offer ? (
        <Button
          label={`Оплатить ${cartMoney(offer.amount_minor)}`}
          busy={acting}
          disabled={!steps.canPay}
          onPress={checkout.pay}
        />
      ) : (
        <Button
          label={pending ? 'Повторить подготовку' : 'Продолжить'}
          busy={acting}
          disabled={!steps.canPrepare}
          onPress={checkout.prepare}
        />
      )}
    </>
  );
}

export function CartTotal({ state }: Pick<CartFooterProps, 'state'>) {
  const { offer, quote, pending, restoring } = state;
  const { totalMinor, isReckoning } = cartSteps(state);
  const fee = quote?.customer_fee_minor ?? null;
  const isRecipientMissing = !pending && !restoring && !isReckoning && totalMinor === null && !state.error;
  return (
    <View>
      <TotalLine
        name="Итого с доставкой"
        total={totalMinor === null ? null : cartMoney(totalMinor)}
        otherwise={isReckoning ? 'Рассчитываем…' : '—'}
      />
      {!offer && fee !== null && (
        <AppText variant="small" tone="muted">{`Доставка: ${cartMoney(fee)}`}</AppText>
      )}
      {!!offer?.benefit_minor && (
        <AppText variant="small" tone="success">
          {`Льготы и скидки: ${cartMoney(offer.benefit_minor)}`}
        </AppText>
      )}
      {isRecipientMissing && (
        <AppText variant="small" tone="muted">
          Укажите ФИО и российский номер телефона.
        </AppText>
      )}
    </View>
  );
}
