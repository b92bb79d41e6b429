import { StyleSheet } from 'react-native';
import { getMetricLabel } from '@/lib/supply/getMetricLabel';
import { alerts } from '@/platform/alerts';
import type { SupplyEnrollment } from '@/supply/records/supplyEnrollment';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { goBack } from '@/ui/goBack';
import { Notice } from '@/ui/Notice';
import { space } from '@/ui/theme';
import { formatMetricValue, payableText } from './amountTexts';
import { ContributionNote } from './ContributionNote';
import {
  type Confirmation,
  type ConfirmationState,
  isActiveOrder,
  paymentStateIn,
  statusOf,
} from './createConfirmation';
import { DetailCard } from './DetailCard';
import { deliveryLines, reservedVolumeText } from './enrollmentTexts';
import type { EnrollmentQuota } from './paymentClient';
import { RulesLine } from './RulesLine';
import { SupplyDeliveryRecipientCard } from './SupplyDeliveryRecipientCard';
import { SupplyPromotionAmount } from './SupplyPromotionAmount';
import { TotalLine } from './TotalLine';

interface ConfirmationFormProps {
  confirmation: Confirmation;
  state: ConfirmationState;
  enrollment: SupplyEnrollment;
  /** What is typed now could be lost. */
  disabled: boolean;
}

const AFTER_PAYMENT =
  'После оплаты вернитесь в приложение. Когда банк подтвердит платёж, участие будет активировано автоматически.';

export function ConfirmationForm({ confirmation, state, enrollment, disabled }: ConfirmationFormProps) {
  const isActive = isActiveOrder(enrollment);
  const isAwaiting = statusOf(enrollment) === 'awaiting_payment';
  const { delivery_address_snapshot: address, delivery_pickup_point_snapshot: point } = enrollment;
  const { totalPayableRub, unresolvedText } = paymentStateIn(state);
  const total = totalPayableRub === null ? unresolvedText : payableText(totalPayableRub);
  return (
    <>
      {isAwaiting && <Notice kind="busy" text={AFTER_PAYMENT} />}
      {isActive && <ActiveCard enrollment={enrollment} total={total} />}
      <DetailCard
        title="Выбранная программа"
        lines={[
          ['Модуль', enrollment.program.title],
          ['Вариант', enrollment.item.title],
          ['Уровень участия', enrollment.tier.title],
          ['Объём участия', reservedVolumeText(enrollment)],
          ['Способ оплаты', enrollment.payment_option.title],
        ]}
      />
      <SupplyDeliveryRecipientCard
        key={enrollment.enrollment_id}
        initialFullName={address?.recipient_name || point?.recipient_name}
        initialPhone={address?.recipient_phone || point?.phone_e164}
        disabled={isActive || disabled}
        onChange={confirmation.changeRecipient}
      />
      {isActive ? (
        <Card>
          <TotalLine total={total} />
        </Card>
      ) : (
        <SupplyPromotionAmount promotion={confirmation.promotion} disabled={disabled} />
      )}
      {isActive && state.quota && <QuotaCard quota={state.quota} />}
      <DetailCard title="Получение" lines={deliveryLines(enrollment)} />
      <ContributionNote />
      <RulesLine rules={enrollment.rules} />
      {isActive ? (
        <ActiveEnd />
      ) : (
        <Button variant="secondary" label="Изменить выбор" onPress={() => goBack('/supply')} />
      )}
      {!isActive && !isAwaiting && <Note text={AFTER_PAYMENT} />}
    </>
  );
}

function ActiveCard({ enrollment, total }: { enrollment: SupplyEnrollment; total: string }) {
  const { program, period_start, period_end } = enrollment;
  return (
    <Card variant="hero" contentStyle={styles.status}>
      <AppText variant="eyebrow" tone="accent">
        СТАТУС УЧАСТИЯ
      </AppText>
      <AppText variant="heading" role="heading" aria-level={2}>
        Активно
      </AppText>
      {[
        `Модуль: ${program.title}`,
        `Период: ${period_start} — ${period_end}`,
        `Оплата подтверждена: ${total}`,
      ].map((line) => (
        <AppText key={line} variant="small" tone="soft">
          {line}
        </AppText>
      ))}
    </Card>
  );
}

function QuotaCard({ quota: { totals, remain, used } }: { quota: EnrollmentQuota }) {
  return (
    <Card title="Открытая квота">
      <AppText variant="small" tone="muted">
        Система уже открыла доступный объём участия по выбранному уровню.
      </AppText>
      {Object.keys(totals).map((metric) => (
        <AppText key={metric} variant="small" tone="soft">
          <AppText variant="smallStrong" tone="text">{`${getMetricLabel(metric)}\n`}</AppText>
          {`Осталось: ${formatMetricValue(metric, remain[metric])} · `}
          {`Всего: ${formatMetricValue(metric, totals[metric])} · `}
          {`Использовано: ${formatMetricValue(metric, used[metric])}`}
        </AppText>
      ))}
    </Card>
  );
}

const ActiveEnd = () => (
  <>
    <Button
      variant="secondary"
      label="Перейти к квоте"
      onPress={() => alerts.show('Квота активна', 'Следующим шагом подключим отдельный экран «Мои квоты».')}
    />
    <Note text="Участие активно. Квота уже открыта и готова к следующему этапу." />
  </>
);

const Note = ({ text }: { text: string }) => (
  <AppText variant="small" tone="muted" centered>
    {text}
  </AppText>
);

const styles = StyleSheet.create({ status: { gap: space.xs } });
