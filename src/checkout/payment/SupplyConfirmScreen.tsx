import { useEffect } from 'react';
import { AppText } from '@/ui/AppText';
import { goBack } from '@/ui/goBack';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { Screen } from '@/ui/Screen';
import { NativeCartCheckout } from '../cart/NativeCartCheckout';
import { useNativeCartCapability } from '../cart/useNativeCartCapability';
import { ConfirmationForm } from './ConfirmationForm';
import { isActiveOrder, statusOf } from './createConfirmation';
import { PaymentFooter } from './PaymentFooter';
import { useConfirmation } from './useConfirmation';

const leave = () => goBack('/supply');

/** The last stop before the bank's page, and where the member waits for the money to arrive. */
export function SupplyConfirmScreen({ enrollmentId }: { enrollmentId: string }) {
  const { confirmation, state, promotion } = useConfirmation(enrollmentId);
  const { content } = state;
  const order = content.kind === 'ready' ? content.enrollment : null;
  const cart = useNativeCartCapability(
    enrollmentId,
    statusOf(order) === 'draft' && order?.item.kind === 'physical',
  );

  useEffect(() => {
    if (cart.isInDoubt) confirmation.doubtCart();
  }, [cart.isInDoubt, confirmation]);

  if (content.kind !== 'ready') {
    return (
      <Screen title="Подтверждение участия" onBack={leave}>
        {content.kind === 'loading' && <Loading text="Загрузка подтверждения участия…" />}
        {content.kind === 'failed' && (
          <LoadFailure
            title="Не удалось открыть подтверждение"
            text={content.text}
            onRetry={confirmation.loadEnrollment}
          />
        )}
      </Screen>
    );
  }

  const { enrollment } = content;
  if (cart.context) return <NativeCartCheckout enrollment={enrollment} context={cart.context} />;
  const isActive = isActiveOrder(enrollment);
  return (
    <Screen
      onBack={leave}
      title={isActive ? 'Участие активно' : 'Подтверждение участия'}
      footer={
        !isActive && (
          <PaymentFooter
            state={state}
            promotion={promotion}
            // The cart may take the order over.
            disabled={cart.checking}
            onPay={confirmation.handlePay}
          />
        )
      }
    >
      <AppText variant="small" tone="muted">
        {isActive
          ? 'Оплата подтверждена, квота по модулю уже открыта.'
          : 'Проверьте выбранные параметры перед переходом к оплате участия.'}
      </AppText>
      <ConfirmationForm
        confirmation={confirmation}
        state={state}
        enrollment={enrollment}
        disabled={state.paying || cart.checking}
      />
    </Screen>
  );
}
