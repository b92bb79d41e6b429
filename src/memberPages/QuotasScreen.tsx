/*
 * Shows the member's supply quotas as cards in the shared list page. `readQuota` defines what a
 * row holds, one module-level resource carries the rows, and `MemberRowsScreen` loads them and
 * hands each to `QuotaCard`. Dates, statuses and amounts are formatted only when a card is drawn,
 * so the rows keep unformatted values.
 */
import { StyleSheet, View } from 'react-native';
import { type JsonRecord, readRecord, readTextFields } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { space } from '@/ui/theme';
import { formatDate, formatMetrics, formatStatus } from './connectionFormats';
import { createMemberRows } from './memberRows';
import { MemberRowsScreen } from './MemberRowsScreen';

/** Amounts by what they measure, in the order to show. */
export type QuotaMetrics = JsonRecord;
/**
 * Derived from the reader, so a field added there reaches the card's type without a second
 * declaration.
 */
export type SupplyQuotaRow = ReturnType<typeof readQuota>;

/**
 * `enrollment_id` becomes `id`, which the list uses as its key. It is set after the spread, so it
 * wins over an `id` the record may carry itself. The three groups of amounts are nested records,
 * so they are taken out and read apart from the text fields.
 */
const readQuota = ({ enrollment_id, total, used, remain, ...record }: JsonRecord) => ({
  ...readTextFields(
    { ...record, id: enrollment_id },
    ...(['id', 'program_title', 'item_title', 'tier_title', 'joined_at', 'period_end', 'status'] as const),
  ),
  total: readRecord(total) satisfies QuotaMetrics,
  used: readRecord(used) satisfies QuotaMetrics,
  remain: readRecord(remain) satisfies QuotaMetrics,
});

/**
 * Lives outside the component, so all mounts share it. The list page empties it on focus, before
 * loading.
 */
const quotas = createMemberRows('quotas', readQuota);

export function QuotasScreen() {
  return (
    <MemberRowsScreen
      title="Мои квоты"
      subtitle="Текущие активные квоты по подключённым модулям"
      rows={quotas}
      loading="Загружаем квоты..."
      failure="Не удалось загрузить квоты"
      empty={{
        icon: 'cube-outline',
        title: 'У вас пока нет активных квот',
        text: 'Подключитесь к модулю снабжения, чтобы видеть объём, остаток и срок действия.',
      }}
      card={(quota) => <QuotaCard {...quota} />}
    />
  );
}

function QuotaCard(quota: SupplyQuotaRow) {
  return (
    <Card>
      <View>
        <AppText variant="subheading">{quota.program_title}</AppText>
        <AppText variant="small" tone="soft">
          {`${quota.item_title} • Уровень ${quota.tier_title}`}
        </AppText>
      </View>
      <AppText variant="small" tone="muted">
        {[
          `Подключено: ${formatDate(quota.joined_at)}`,
          `Период до: ${formatDate(quota.period_end)}`,
          `Статус: ${formatStatus(quota.status)}`,
        ].join('\n')}
      </AppText>
      <View style={styles.volumes}>
        <AppText variant="small">{`Общий объём: ${formatMetrics(quota.total)}`}</AppText>
        <AppText variant="small">{`Использовано: ${formatMetrics(quota.used)}`}</AppText>
        <AppText variant="smallStrong">{`Остаток: ${formatMetrics(quota.remain)}`}</AppText>
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({ volumes: { gap: space.xs } });
