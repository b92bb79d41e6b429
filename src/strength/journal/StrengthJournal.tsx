/*
 * Builds the strength screen's scrolling body as a single list with two tabs. The parent owns the
 * tab, the history and the refresh, and passes the blocks around the journal as ready nodes. On
 * the week tab the list has no rows and the week stands in its header; on the history tab the
 * saved days become rows, with HistoryEnd after them. Presses on tabs, rows and the loading button
 * go back up through callbacks, and the new props decide what is drawn next.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { StrengthCheckin } from '@/lib/strength/checkinsClient';
import { alerts } from '@/platform/alerts';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { EmptyState } from '@/ui/EmptyState';
import { List } from '@/ui/List';
import { Notice } from '@/ui/Notice';
import type { Refresh } from '@/ui/PullToRefresh';
import { Tappable } from '@/ui/Tappable';
import { lines, space, tones } from '@/ui/theme';
import { NARROW_GAIN, useNarrowScreen } from '@/ui/useNarrowScreen';
import type { History } from '../checkin/createCheckins';
import { looks } from '../looks';
import { actualTotal, dateLabel } from './journalFormats';
import { STATUS_LOOKS } from './statusLooks';

/**
 * The order here is the order of the tabs on screen, and JournalTab takes its values from the
 * first items, so a new tab widens the type by itself.
 */
const TABS = [
  ['week', 'Неделя'],
  ['history', 'Вся история'],
] as const;

export type JournalTab = (typeof TABS)[number][0];

const REVIEW_INFO =
  'Система пересматривает план на новую неделю по сохранённым результатам и восстановлению. Следующая неделя — предварительный план. Выполненные тренировки остаются в истории.';

interface StrengthJournalProps {
  /** What stands above and below the journal. It scrolls with it, since a long history has to be the list. */
  above: ReactNode;
  /**
   * Follows the end of the history in the list footer, so it comes after the last loaded row.
   */
  below: ReactNode;
  /**
   * Placed in the list header and drawn on the week tab only.
   */
  week: ReactNode;
  tab: JournalTab;
  /**
   * An empty string leaves the date out, and the row then says "Следующая неделя" alone.
   */
  reviewDate: string;
  /**
   * Holds the loaded entries together with the state of loading: busy, error and nextBefore, which
   * tells whether an earlier page is offered.
   */
  history: History;
  refresh: Refresh;
  onTab: (tab: JournalTab) => void;
  onHistory: (entry: StrengthCheckin) => void;
  /**
   * Serves both the next page and another try after an error; HistoryEnd changes the label, not
   * the call.
   */
  onMore: () => void;
}

export function StrengthJournal(props: StrengthJournalProps) {
  const { above, below, week, tab, reviewDate, history, refresh, onTab, onHistory, onMore } = props;
  const isNarrow = useNarrowScreen();
  // Empty data on the week tab keeps the same List mounted, so the blocks above and below are not
  // remounted by a change of tab. Rows are keyed by their day, so entries must not repeat a date;
  // one with an empty date is keyed by its position.
  return (
    <List
      data={tab === 'history' ? history.entries : []}
      keyExtractor={(entry, at) => entry.day_ymd || String(at)}
      renderItem={({ item }) => <HistoryRow entry={item} onPress={onHistory} />}
      refresh={refresh}
      keyboardDismissMode="on-drag"
      // Android would detach the editor's fields, and their focus with them.
      removeClippedSubviews={false}
      contentContainerStyle={isNarrow && styles.widened}
      ListHeaderComponent={
        <View style={styles.blocks}>
          {above}
          <View>
            <ReviewRow date={reviewDate} />
            <Tabs selected={tab} onPress={onTab} />
          </View>
          {tab === 'week' ? (
            week
          ) : (
            <AppText variant="meta" tone="muted" style={styles.inset}>
              По дням · все упражнения и сохранённые подходы
            </AppText>
          )}
        </View>
      }
      ListFooterComponent={
        <View style={styles.blocks}>
          {tab === 'history' && <HistoryEnd history={history} onMore={onMore} />}
          {below}
        </View>
      }
    />
  );
}

function ReviewRow({ date }: { date: string }) {
  // The whole row is pressable and opens the explanation in an alert; it does not start a review.
  return (
    <Tappable style={styles.inset} onPress={() => alerts.show('Еженедельный пересмотр', REVIEW_INFO)}>
      <View style={looks.ends}>
        <AppText variant="eyebrow" tone="muted">
          ПЛАН НА НЕДЕЛЮ
        </AppText>
        <AppText variant="meta" tone="accent">
          {'Как это работает\u00a0›'}
        </AppText>
      </View>
      <AppText variant="small" tone="soft">
        Следующая неделя{date && ` · с\u00a0${dateLabel(date)}`}
      </AppText>
    </Tappable>
  );
}

/**
 * Controlled: the underline follows selected and moves only after the parent has taken the new
 * tab. Pressing the open tab calls onPress too.
 */
function Tabs({ selected, onPress }: { selected: JournalTab; onPress: (tab: JournalTab) => void }) {
  return (
    <View role="tablist" style={styles.tabs}>
      {TABS.map(([tab, label]) => (
        <Tappable
          key={tab}
          role="tab"
          aria-selected={tab === selected}
          onPress={() => onPress(tab)}
          style={[styles.tab, tab === selected && styles.underlined]}
        >
          <AppText variant="bodyStrong" tone={tab === selected ? 'accent' : 'muted'} centered>
            {label}
          </AppText>
        </Tappable>
      ))}
    </View>
  );
}

function HistoryRow({
  entry,
  onPress,
}: {
  entry: StrengthCheckin;
  onPress: (entry: StrengthCheckin) => void;
}) {
  // Null means there are no repetitions to add up and is worded so, while a total of 0 is shown as
  // a number.
  const total = actualTotal(entry);
  return (
    <Tappable style={[styles.row, styles.inset]} onPress={() => onPress(entry)}>
      <View style={looks.ends}>
        <AppText variant="small" tone="muted">
          {dateLabel(entry.day_ymd)}
        </AppText>
        <AppText variant="smallStrong" color={STATUS_LOOKS[entry.done ? 'done' : 'skipped'].color}>
          {entry.done ? '✓ Тренировался' : '× Пропуск'}
        </AppText>
      </View>
      <AppText variant="bodyStrong">{entry.exercise_title ?? entry.exercise_id}</AppText>
      <AppText variant="small" tone="soft">
        {`${entry.sets.length} подхода · ${total === null ? 'нет повторений' : `${total} повторений`}\u00a0\u00a0›`}
      </AppText>
    </Tappable>
  );
}

function HistoryEnd({ history, onMore }: Pick<StrengthJournalProps, 'history' | 'onMore'>) {
  // With no entries and busy, only the disabled loading button shows. With no entries, no error
  // and loading over, the empty state shows. An error adds its notice and a button to try again,
  // even without nextBefore. With entries, no error and no nextBefore, nothing is drawn, as the
  // history has ended.
  const { entries, nextBefore, busy, error } = history;
  // Until the first answer arrives an empty list proves nothing, so this case keeps the button in
  // place of the empty state.
  const isUnknown = entries.length === 0 && busy;
  // Seen only while not busy, since loading has its own label and disables the button against a
  // second press.
  const label = error ? 'Повторить загрузку' : 'Более ранние тренировки';
  return (
    <>
      {entries.length === 0 && !busy && !error && (
        <EmptyState icon="history" title="Сохранённых тренировок пока нет." />
      )}
      {!!error && <Notice kind="warning" text={error} />}
      {(!!nextBefore || !!error || isUnknown) && (
        <Button variant="secondary" label={busy ? 'Загрузка…' : label} disabled={busy} onPress={onMore} />
      )}
    </>
  );
}

/**
 * Each tab has a transparent bottom border of the same width as the underline, so selecting one
 * changes a colour and not the height. On a narrow screen, widened takes NARROW_GAIN off the side
 * padding to leave the content more room.
 */
const styles = StyleSheet.create({
  widened: { paddingHorizontal: space.lg - NARROW_GAIN },
  blocks: { gap: space.sm, paddingTop: space.sm },
  inset: { paddingHorizontal: space.sm },
  tabs: { flexDirection: 'row', borderBottomWidth: 1, borderBottomColor: lines.soft },
  tab: {
    flexGrow: 1,
    flexShrink: 1,
    minWidth: '40%',
    borderBottomWidth: 2,
    borderBottomColor: 'transparent',
  },
  underlined: { borderBottomColor: tones.accent },
  row: { gap: space.xxs, paddingVertical: space.md },
});
