/*
 * Sums up one day of the schedule in words and as a bar. The bar's background stands for taken
 * time, and the free intervals are laid over it in proportion to the working hours. All times are
 * minutes on one scale, so intervals and opening hours can be subtracted directly.
 */
import { StyleSheet, View } from 'react-native';
import type { ScheduleDayPage } from '@/coaching/clients/records/schedule';
import { scheduleTime } from '@/coaching/clients/scheduleFormats';
import { plural } from '@/lib/plural';
import { AppText } from '@/ui/AppText';
import { radius, space, tones } from '@/ui/theme';

/**
 * Cancelled appointments stay in the items but don't count.
 */
export const heldCount = ({ items }: ScheduleDayPage) =>
  items.filter(({ status }) => status !== 'cancelled').length;

/**
 * Intervals 540–600 and 780–930 give 60 + 150 = 210 minutes.
 */
const freeMinutes = ({ free }: ScheduleDayPage) =>
  free.reduce((sum, { start_minute, end_minute }) => sum + end_minute - start_minute, 0);

/** " · свободно 3 ч 30 мин"; nothing on a day off. */
export function freeText(page: ScheduleDayPage): string {
  if (page.hours.closed) return '';
  const minutes = freeMinutes(page);
  // 210 minutes become «3 ч 30 мин». Only the spaces inside the duration are made non-breaking, so
  // a line may still break before it.
  return ` · свободно ${`${Math.floor(minutes / 60)} ч ${minutes % 60} мин`.replaceAll(' ', '\u00a0')}`;
}

/** The working hours, and how much of them is taken. */
export function DaySummary({ page }: { page: ScheduleDayPage }) {
  const { timezone, hours, free } = page;
  const count = heldCount(page);
  const times = hours.closed ? 'Выходной' : [hours.opens, hours.closes].map(scheduleTime).join('–');
  // At least 1, so that equal opening and closing times don't divide by zero.
  const span = Math.max(hours.closes - hours.opens, 1);
  // For hours 540–1080 the span is 540, so an interval 780–930 starts at 240 / 540, about 44%, and
  // is about 28% wide.
  const share = (minutes: number) => `${(minutes / span) * 100}%` as const;
  return (
    <View style={styles.summary}>
      <AppText variant="small" tone="soft">
        {`${timezone} · ${times} · ${count} ${plural(count, 'запись', 'записи', 'записей')}`}
      </AppText>
      <View role="img" aria-label={`Свободно ${freeMinutes(page)} минут`} style={styles.bar}>
        {free.map(({ start_minute: start, end_minute: end }) => (
          <View
            key={start}
            style={[styles.free, { left: share(start - hours.opens), width: share(end - start) }]}
          />
        ))}
      </View>
      <AppText variant="meta" tone="muted">
        Зелёный — свободное время. Золотой — есть запись; можно добавить участников.
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  summary: { gap: space.sm },
  bar: { height: 10, overflow: 'hidden', borderRadius: radius.pill, backgroundColor: tones.accent },
  free: { position: 'absolute', top: 0, bottom: 0, backgroundColor: tones.success },
});
