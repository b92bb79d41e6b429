/*
 * Shows the member's payments, enrollments and quota changes as cards that can be narrowed by
 * category. Records are read once into entries, and the chosen filter only selects among those
 * already loaded. The category decides twice: it must equal the filter's value for the entry to be
 * listed, and its prefix picks the payment card or the general one.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { readMoment } from '@/lib/moments';
import { formatGrouped } from '@/lib/numbers';
import { type JsonRecord, readLenientNumber, readTextFields } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Divider } from '@/ui/Divider';
import { space } from '@/ui/theme';
import { FilterChips } from './FilterChips';
import { createMemberRows } from './memberRows';
import { MemberRowsScreen } from './MemberRowsScreen';

export type ConnectionHistoryEntry = ReturnType<typeof readEntry>;

/**
 * Fields are read as text except the amount, which becomes 0 when it can't be read, so the payment
 * card can always format it.
 */
const readEntry = (record: JsonRecord) => ({
  ...readTextFields(
    record,
    ...(['id', 'category', 'date', 'title', 'subtitle', 'details', 'enrollment_id'] as const),
    ...(['payment_status', 'payment_id', 'currency', 'item_title', 'program_title', 'tier_title'] as const),
  ),
  amount_rub: readLenientNumber(record.amount_rub) ?? 0,
});

const history = createMemberRows('history', readEntry);

/**
 * Apart from "all", each value has to be spelled exactly like an entry's `category`, as it is
 * compared directly.
 */
const FILTERS = [
  { value: 'all', label: 'Все' },
  { value: 'payment_paid', label: 'Оплачено' },
  { value: 'payment_pending', label: 'Ожидает' },
  { value: 'enrollment', label: 'Подключения' },
  { value: 'quota', label: 'Квоты' },
] as const;

/**
 * Taken from the list, so a new chip widens the type without a second edit.
 */
export type HistoryFilter = (typeof FILTERS)[number]['value'];

/**
 * An entry whose category has no chip of its own is seen only under "all".
 */
export const passesFilter = ({ category }: { category: string }, filter: HistoryFilter) =>
  filter === 'all' || category === filter;

const PAYMENT_STATUSES = new Map([
  ['paid', 'Оплачено банком'],
  ['pending', 'Ожидает подтверждения'],
  ['cancelled', 'Отменено'],
  ['expired', 'Срок платежа истёк'],
]);

/**
 * A status that isn't in the map is shown as it came, in its own case, and an empty one as a dash.
 */
export const paymentStatusText = (status: string) =>
  PAYMENT_STATUSES.get(status.toLowerCase()) ?? (status || '—');

/**
 * Up to 10 characters are shown whole. A longer id keeps its last 8: "pay_123456789" becomes
 * "…23456789".
 */
export const shortOperationId = (id: string) => (id.length > 10 ? `…${id.slice(-8)}` : id || '—');

export function HistoryScreen() {
  // Kept in the component, so the choice starts again from "all" when the screen is mounted anew.
  const [filter, setFilter] = useState<HistoryFilter>('all');
  // `startsWith` sends payments of every status to `PaymentCard`, also those that have no chip,
  // such as a category "payment_expired" would be.
  return (
    <MemberRowsScreen
      title="История участия"
      subtitle="Платежи, подключения, квоты и изменения статуса."
      rows={history}
      loading="Загружаем историю..."
      failure="Не удалось загрузить историю"
      empty={{
        icon: 'history',
        title: 'Записей нет',
        text: 'По выбранному фильтру ничего не найдено.',
      }}
      filters={<FilterChips label="Какие записи" options={FILTERS} selected={filter} onPress={setFilter} />}
      select={(entries) => entries.filter((entry) => passesFilter(entry, filter))}
      card={(entry) =>
        entry.category.startsWith('payment_') ? <PaymentCard {...entry} /> : <DefaultCard {...entry} />
      }
    />
  );
}

function DateLine({ date }: { date: string }) {
  // Without a readable date both halves become dashes, and the line keeps its place in the card.
  const moment = readMoment(date);
  return (
    <AppText variant="meta" tone="muted">
      {`${moment?.day ?? '—'} • ${moment?.time ?? '—'}`}
    </AppText>
  );
}

function PaymentCard(entry: ConnectionHistoryEntry) {
  // A missing currency is taken as roubles; any other is shown by its code.
  const currency = !entry.currency || entry.currency === 'RUB' ? '₽' : entry.currency;
  // The no-break space keeps the currency on the same line as the amount. The item's title goes
  // before the program's, and the general words stand in when both are empty.
  return (
    <Card>
      <View style={styles.top}>
        <DateLine date={entry.date} />
        <AppText variant="meta" tone="accent">
          {paymentStatusText(entry.payment_status)}
        </AppText>
      </View>
      <View>
        <AppText variant="small" tone="soft">
          Банковское подтверждение платежа
        </AppText>
        <AppText variant="figure">{`${formatGrouped(entry.amount_rub)}\u00a0${currency}`}</AppText>
      </View>
      <Divider />
      <View style={styles.words}>
        <AppText variant="eyebrow" tone="muted">
          Целевая программа
        </AppText>
        <AppText variant="bodyStrong">
          {entry.item_title || entry.program_title || 'Участие в целевой программе'}
        </AppText>
        {!!entry.tier_title && (
          <AppText variant="small" tone="soft">{`Уровень участия: ${entry.tier_title}`}</AppText>
        )}
        <AppText variant="small" tone="muted">
          {`Номер операции: ${shortOperationId(entry.payment_id)}`}
        </AppText>
      </View>
    </Card>
  );
}

function DefaultCard({ date, title, subtitle, details, enrollment_id }: ConnectionHistoryEntry) {
  // The `!!` turns an empty text into false, which draws nothing; a bare empty string would be a
  // child of the `View` outside any text element, which React Native doesn't allow.
  return (
    <Card>
      <DateLine date={date} />
      <View style={styles.words}>
        <AppText variant="bodyStrong">{title}</AppText>
        {!!subtitle && (
          <AppText variant="small" tone="soft">
            {subtitle}
          </AppText>
        )}
        {!!details && (
          <AppText variant="small" tone="muted">
            {details}
          </AppText>
        )}
        {!!enrollment_id && <AppText variant="meta" tone="muted">{`Заявка: ${enrollment_id}`}</AppText>}
      </View>
    </Card>
  );
}

/**
 * With `wrap`, the payment's status moves under the date when large text leaves no room for both.
 */
const styles = StyleSheet.create({
  top: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: space.md },
  words: { gap: space.xs },
});
