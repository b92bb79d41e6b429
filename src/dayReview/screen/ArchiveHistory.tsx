/*
 * Shows the saved days as a board to compare, then their common conclusion, then the dossier of
 * the picked day. `isEstablished` decides between the conclusion and a notice that there are too
 * few days yet. The board is drawn at once, while the conclusion and the dossier wait for the
 * deferred render. Picks and folds belong to the caller and are passed through to `ArchiveBrief`.
 */
import { useDeferredValue } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { space } from '@/ui/theme';
import { ArchiveComparisonBoard } from '../archive/ArchiveComparisonBoard';
import type { DayReviewScreenState } from '../dayReviewState';
import { Prose } from '../reading/Prose';
import { ReadingSection } from '../reading/ReadingSection';
import { ArchiveBrief, type ArchiveBriefProps } from './ArchiveBrief';
import { DayDossier } from './DayDossier';
import { isEstablished } from './isEstablished';

/**
 * `brief` and `archiveItems` are left out because both are taken from `archive`; what remains is
 * spread into `ArchiveBrief` unchanged.
 */
interface ArchiveHistoryProps extends Omit<ArchiveBriefProps, 'brief' | 'archiveItems'> {
  archive: DayReviewScreenState['archive'];
  activeYmd: string | null;
  onLayout: ViewProps['onLayout'];
  /**
   * Called only once a dossier is drawn. React Native measures the position from the parent, here
   * the history view, not from the top of the screen.
   */
  onDossierLayout: ViewProps['onLayout'];
}

/** The saved days: side by side, then what they say together, then the one that was picked. */
export function ArchiveHistory({
  archive: { items, brief },
  activeYmd,
  onLayout,
  onDossierLayout,
  ...picks
}: ArchiveHistoryProps) {
  // The panel opens with the board. What lies under it is much to draw, and follows in the next frame.
  const isWhole = useDeferredValue(true, false);
  // One answer rules the title, the line under it and the choice between conclusion and notice, so
  // they cannot disagree. In an established archive 7 days are titled as 7, and 8 already as 14.
  const established = isEstablished(items);
  // Undefined when no day is picked or the picked one is not among the items; the dossier is then
  // left out.
  const activeDay = items.find(({ ymd }) => ymd === activeYmd);
  // The dossier has the date as its key: another pick mounts a new one, and no state inside it
  // passes from one day to the next.
  return (
    <View onLayout={onLayout} style={styles.history}>
      <View style={styles.header}>
        <View style={styles.titles}>
          <AppText variant="heading" role="heading" aria-level={2}>
            {established ? `Архив ${items.length > 7 ? 14 : 7} дней` : 'Первые сохранённые дни'}
          </AppText>
          <AppText variant="small" tone="muted">
            {established
              ? 'Сравни дни и нажми на дату, чтобы открыть подробности.'
              : 'Пока сохранённых дней мало: сравнение осторожное, без ярлыков.'}
          </AppText>
        </View>
        <Icon name="history" tone="accent" />
      </View>
      <ArchiveComparisonBoard items={items} activeYmd={activeYmd} onPick={picks.onOpenDay} />
      {isWhole && established && brief && <ArchiveBrief brief={brief} archiveItems={items} {...picks} />}
      {!established && (
        <ReadingSection
          icon="timer-sand"
          kicker="первые сохранённые дни"
          title="Архив пока не знает, что у тебя повторяется регулярно."
        >
          <Prose>
            Нужно хотя бы 3 полностью записанных дня, чтобы показывать похожие ситуации и эксперимент недели.
            Сейчас система сравнивает только известные факты и не называет их твоим типом.
          </Prose>
        </ReadingSection>
      )}
      {isWhole && activeDay && (
        <View onLayout={onDossierLayout} style={styles.dossier}>
          <DayDossier key={activeYmd} day={activeDay} />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  history: { gap: space.md },
  header: { flexDirection: 'row', alignItems: 'flex-start', gap: space.md },
  titles: { flex: 1, gap: space.xs },
  // Around the part that is scrolled to, so that nothing of what stands before it is left in sight.
  dossier: { marginTop: space.lg },
});
