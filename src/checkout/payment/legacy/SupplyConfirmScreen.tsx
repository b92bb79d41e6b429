import { useState, useSyncExternalStore } from 'react';
import { refusalText } from '@/lib/failureText';
import { formatGrouped } from '@/lib/numbers';
import { readLenientNumber } from '@/lib/read';
import type { SupplyEnrollment } from '@/supply/records/supplyEnrollment';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { goBack } from '@/ui/goBack';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { Screen } from '@/ui/Screen';
import { useOnFocus } from '@/ui/useOnFocus';
import { useResource } from '@/ui/useResource';
import { ContributionNote } from '../ContributionNote';
import { DetailCard } from '../DetailCard';
import { reservedVolumeText } from '../enrollmentTexts';
import { RulesLine } from '../RulesLine';
import { createStoredOrder } from './createStoredOrder';

const leave = () => goBack('/supply');

/** An older confirmation. Only its address opens it. */
export function SupplyConfirmScreen({ enrollmentId }: { enrollmentId: string }) {
  const [order] = useState(() => createStoredOrder(enrollmentId));
  const { state, reload } = useResource(order.enrollment);
  const paying = useSyncExternalStore(order.paying.subscribe, order.paying.get);
  useOnFocus(() => {}, order.leave);
  const isReady = state.kind === 'ready';

  return (
    <Screen
      title="Подтверждение участия"
      subtitle={
        isReady ? 'Проверьте выбранные параметры перед переходом к оплате целевого взноса.' : undefined
      }
      onBack={leave}
      footer={
        isReady && (
          <Button
            label={paying ? 'Подготавливаем оплату…' : 'Оплатить'}
            busy={paying}
            onPress={order.handlePay}
          />
        )
      }
    >
      {state.kind === 'loading' && <Loading text="Загрузка подтверждения участия…" />}
      {state.kind === 'failed' && (
        <LoadFailure
          title="Не удалось открыть подтверждение"
          text={refusalText(state.error, 'Не удалось загрузить участие')}
          onRetry={reload}
        />
      )}
      {isReady && <StoredOrder enrollment={state.value} />}
    </Screen>
  );
}

const wholeAmount = (metric: string, value: unknown) =>
  `${formatGrouped(readLenientNumber(value) ?? 0)}\u00a0${metric === 'kcal_eq' ? 'ккал' : 'г'}`;

function StoredOrder({ enrollment }: { enrollment: SupplyEnrollment }) {
  const { program, item, tier, flavor, delivery_option, payment_option } = enrollment;
  const { period_start, period_end, target_contribution_rub } = enrollment;
  return (
    <>
      <DetailCard
        title="Выбранная программа"
        lines={[
          ['Модуль', program.title],
          ['Вариант', item.title],
          ['Уровень участия', tier.title],
          ['Объём участия', reservedVolumeText(enrollment, wholeAmount)],
        ]}
      />
      <DetailCard
        title="Параметры участия"
        lines={[
          ['Вкус', flavor?.title || 'Без выбора'],
          ['Способ получения', delivery_option.title],
          ['Способ оплаты', payment_option.title],
        ]}
      />
      <Card variant="hero" title="Целевой взнос">
        <AppText variant="figure" tone="accent">
          {`${formatGrouped(target_contribution_rub ?? 0, 3)}\u00a0₽`}
        </AppText>
        <AppText variant="small" tone="soft">
          {`Оплата подтверждает участие в выбранном варианте программы на период ${period_start} — ${period_end}.`}
        </AppText>
      </Card>
      <ContributionNote />
      <RulesLine rules={enrollment.rules} />
      <Button variant="secondary" label="Изменить выбор" onPress={leave} />
      <AppText variant="small" tone="muted" centered>
        После подключения оплаты этот экран можно связать с payment intent / payment link без смены структуры.
      </AppText>
    </>
  );
}
