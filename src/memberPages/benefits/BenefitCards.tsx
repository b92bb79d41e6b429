/*
 * Draws the loaded summary as two cards, the personal benefit above and the bonuses below. Either
 * part may be absent on its own; a short line then takes its place and the other part is drawn as
 * usual. Nothing here keeps state or loads data.
 */
import { View } from 'react-native';
import { formatGrouped } from '@/lib/numbers';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { BenefitFlask } from './BenefitFlask';
import { date, type ReferralSummary, type Rewards } from './referralSummary';

/**
 * `readSummary` also drops `member_activity` when its `fresh_minor` is not a figure, so the flask
 * is not drawn without an accumulated sum.
 */
export function BenefitCards({ summary }: { summary: ReferralSummary }) {
  const { rewards, member_activity } = summary;
  return (
    <>
      {member_activity ? (
        <BenefitFlask activity={member_activity} />
      ) : (
        <Card>
          <AppText tone="muted">Данные льготы пока недоступны.</AppText>
        </Card>
      )}
      <Card title="Мои бонусы">
        {rewards ? <Bonuses {...rewards} /> : <AppText tone="muted">Данные бонусов пока недоступны.</AppText>}
      </Card>
    </>
  );
}

/**
 * Each optional line below the balance is either text or a falsy value, which the filter removes
 * before joining. With 5 units reserved, 0 to recover, 0 expired, no next expiry and redemption
 * enabled, just the reserved line and the date of the data remain. An absent `redemption_enabled`
 * counts as not enabled.
 */
function Bonuses(rewards: Rewards) {
  const { available_units, reserved_units, recovery_units, expired_units, next_expiry, returns } = rewards;
  // The length of `returns` is made a boolean on purpose: a bare 0 would be rendered as text,
  // which React Native doesn't allow outside a text component.
  return (
    <>
      <View>
        <AppText variant="figure">{`${formatGrouped(available_units)} бонусов`}</AppText>
        <AppText variant="small" tone="soft">
          {[
            reserved_units && `Зарезервировано: ${reserved_units}`,
            recovery_units &&
              `Корректировка: ${recovery_units} бонусов. Следующие начисления сначала погасят эту сумму.`,
            expired_units && `Срок истёк: ${expired_units} бонусов`,
            next_expiry && `Ближайшее истечение: ${date(next_expiry)}`,
            rewards.redemption_enabled !== true && 'Бонусы сохранены. Списание пока недоступно.',
            `Данные на ${date(rewards.as_of)}`,
          ]
            .filter(Boolean)
            .join('\n')}
        </AppText>
      </View>
      <Heading text="Последние начисления" />
      {rewards.history.length === 0 && (
        <AppText variant="small" tone="muted">
          Начислений пока нет.
        </AppText>
      )}
      {rewards.history.map(({ id, units, available_at, expires_at, cancelled_at }) => (
        <View key={id}>
          <AppText variant="smallStrong">{`+${units} · ${date(available_at)}`}</AppText>
          <AppText variant="meta" tone="muted">
            {cancelled_at ? `Отменено ${date(cancelled_at)}` : `Действуют до ${date(expires_at)}`}
          </AppText>
        </View>
      ))}
      {!!returns?.length && <Heading text="Возвраты бонусов" />}
      {returns?.map(({ order_id, units, returned_at }) => (
        <AppText key={order_id} variant="smallStrong">{`+${units} · ${date(returned_at)}`}</AppText>
      ))}
    </>
  );
}

/**
 * Looks like a small caption, so the role and level are what tell a screen reader that a section
 * starts.
 */
const Heading = ({ text }: { text: string }) => (
  <AppText variant="eyebrow" tone="muted" role="heading" aria-level={3}>
    {text}
  </AppText>
);
