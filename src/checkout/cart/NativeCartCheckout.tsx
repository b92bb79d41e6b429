import { useState } from 'react';
import type { SupplyEnrollment } from '@/supply/records/supplyEnrollment';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { goBack } from '@/ui/goBack';
import { Screen } from '@/ui/Screen';
import { TextField } from '@/ui/TextField';
import { useLargeText } from '@/ui/useLargeText';
import { SupplyDeliveryRecipientCard } from '../payment/SupplyDeliveryRecipientCard';
import { CartDocuments } from './CartDocuments';
import { CartFooter, CartTotal } from './CartFooter';
import { CartOrderCard } from './CartOrderCard';
import type { NativeCartContext } from './nativeCartRecords';
import { useNativeCartCheckout } from './useNativeCartCheckout';

interface NativeCartCheckoutProps {
  enrollment: SupplyEnrollment;
  context: NativeCartContext;
}

const leave = () => goBack('/supply');

/** From the draft to the bank's page and back, for what can be ordered by the piece. */
export function NativeCartCheckout({ enrollment, context }: NativeCartCheckoutProps) {
  const { enrollment_id, user_id, delivery_pickup_point_snapshot: point } = enrollment;
  const { checkout, state, steps } = useNativeCartCheckout(enrollment_id, user_id, context);
  const [isReading, setReading] = useState(false);
  const largeText = useLargeText();
  const { isLocked, isPaid } = steps;

  return (
    <Screen title="Проверка заказа" onBack={leave} footer={<CartFooter checkout={checkout} state={state} />}>
      {isPaid && (
        <Card variant="hero" title="Ваш заказ принят">
          <AppText tone="soft">Скоро начнут собирать.</AppText>
        </Card>
      )}
      <CartOrderCard
        enrollment={enrollment}
        quantity={state.quantity}
        maximum={context.maximum_quantity}
        disabled={isLocked || state.acting}
        isPaid={isPaid}
        onChange={checkout.setQuantity}
      />
      {!isLocked && (
        <>
          <SupplyDeliveryRecipientCard
            initialFullName={state.recipient?.fullName ?? point?.recipient_name}
            initialPhone={state.recipient?.phone ?? point?.phone_e164}
            disabled={state.acting}
            onChange={checkout.onRecipient}
          />
          <Card>
            <TextField
              label="Промокод"
              placeholder="Если есть"
              value={state.code}
              onChangeText={checkout.setCode}
              readOnly={state.acting}
              maxLength={32}
              autoCapitalize="characters"
              autoCorrect={false}
              autoComplete="off"
            />
          </Card>
        </>
      )}
      {state.offer && (largeText || isPaid) && <CartTotal state={state} />}
      {state.offer && !isPaid && (
        <Button variant="secondary" label="Условия участия" onPress={() => setReading(true)} />
      )}
      {!isPaid && (
        <ButtonRow>
          {!state.pending && (
            <Button
              variant="secondary"
              label="Обновить расчёт"
              disabled={!steps.canRetryQuote}
              onPress={checkout.retryQuote}
            />
          )}
          {!!state.pending?.orderId && (
            <Button
              variant="secondary"
              label="Проверить оплату"
              disabled={!steps.canCheckPayment}
              onPress={checkout.checkPayment}
            />
          )}
          {state.pending ? (
            <Button
              variant="quiet"
              label="Отменить оформление"
              disabled={!steps.canCancel}
              onPress={checkout.cancel}
            />
          ) : (
            <Button
              variant="quiet"
              label="Изменить доставку"
              disabled={!steps.canChangeDelivery}
              onPress={leave}
            />
          )}
        </ButtonRow>
      )}
      <CartDocuments open={isReading} documents={state.documents} onClose={() => setReading(false)} />
    </Screen>
  );
}
