/*
 * Shows one of two lists of amounts from the same detail: what remains of an active quota, or the
 * estimate from the profile. Both are drawn with AmountRow and differ in where the text and the
 * scale of the bar come from.
 */
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { AmountRow } from '../../quota/AmountRow';
import { formatQuotaValue } from '../../quota/formatQuotaValue';
import type { SupplyItemDetail } from '../../records/supplyItemDetail';

/** What is left of the running quota; without one, the most that the profile allows. */
export function QuotaSummary({ detail }: { detail: SupplyItemDetail }) {
  const { quota_bars, profile_preview } = detail;
  // Both conditions are needed: an active module without bars falls through to the profile
  // estimate instead of an empty card.
  const isActive = detail.is_active_for_user && quota_bars.length > 0;
  if (isActive) {
    // The text is formatted here from the remainder and its unit, while the bar runs on percent:
    // 40 fills 40 of 100 whatever the unit is.
    return (
      <Card>
        <Title text="Текущая квота" />
        {quota_bars.map(({ code, title, unit, remain, percent }) => (
          <AmountRow
            key={code}
            kind={code}
            title={title}
            caption="остаток"
            amount={formatQuotaValue(remain, unit)}
            value={percent}
            max={100}
          />
        ))}
        <Note text="Модуль активен. Показан текущий остаток квоты." />
      </Card>
    );
  }
  // Here the text arrives ready-made and the bar compares grams: remain_g 300 of total_g 1200 is a
  // quarter. Without metrics the profile's label takes the place of the rows, or a fixed sentence
  // if the label is empty.
  return (
    <Card>
      <Title text="Доступный максимум по профилю" />
      {profile_preview.metrics.map(({ id, title, display_remain, remain_g, total_g }) => (
        <AmountRow
          key={id}
          kind={id}
          title={title}
          caption="доступно"
          amount={display_remain}
          value={remain_g}
          max={total_g}
        />
      ))}
      {profile_preview.metrics.length === 0 && (
        <AppText tone="soft">{profile_preview.label || 'Доступный максимум по вашему профилю'}</AppText>
      )}
      <Note text="Расчётный максимум по профилю, не активная квота." />
    </Card>
  );
}

// In the size of a card's usual title it would take two lines on a small phone.
const Title = ({ text }: { text: string }) => (
  <AppText variant="bodyStrong" role="heading" aria-level={2}>
    {text}
  </AppText>
);

const Note = ({ text }: { text: string }) => (
  <AppText variant="meta" tone="muted" numberOfLines={2}>
    {text}
  </AppText>
);
