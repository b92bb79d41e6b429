import { StyleSheet, View } from 'react-native';
import type { JsonRecord } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { Notice } from '@/ui/Notice';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { allocationTexts, type PreviewLine } from './allocationTexts';

const keepUnitsWithNumbers = (text: string) => text.replace(/(\d) /g, '$1\u00a0');

export function AllocationPreview({ preview }: { preview: JsonRecord }) {
  const texts = allocationTexts(preview);
  const largeText = useLargeText();
  return (
    <>
      <View style={[styles.counts, !largeText && styles.sideBySide]}>
        <Count count={texts.changedCount} label="приёмов изменится" />
        <Count count={texts.confirmedCount} label="зафиксировано" />
      </View>
      <Section title="Какие дни затронет распределение" lead={texts.window} rows={texts.days} />
      <Notice {...texts.verdict} />
      <Section title="Почему некоторые дни не изменятся" rows={texts.blockers} />
      <Section title="Для качества недельного рациона" rows={texts.recommendations} isAmounts />
      {!!texts.closingNote && (
        <AppText variant="small" tone="muted">
          {texts.closingNote}
        </AppText>
      )}
    </>
  );
}

function Count({ count, label }: { count: number; label: string }) {
  return (
    <View accessible style={[styles.count, !useLargeText() && styles.wide]}>
      <AppText variant="figure" tone="accent">
        {count}
      </AppText>
      <AppText variant="small" tone="muted">
        {label}
      </AppText>
    </View>
  );
}

interface SectionProps {
  title: string;
  lead?: string;
  rows: PreviewLine[];
  /** Long labels with short figures, rather than dates with sentences. */
  isAmounts?: boolean;
}

function Section({ title, lead, rows, isAmounts }: SectionProps) {
  const inColumns = !useLargeText();
  if (rows.length === 0) return null;
  return (
    <View style={styles.section}>
      <AppText variant="bodyStrong" role="heading" aria-level={2}>
        {title}
      </AppText>
      {!!lead && (
        <AppText variant="small" tone="muted">
          {lead}
        </AppText>
      )}
      <View>
        {rows.map(({ label, text }, place) => (
          <View
            key={place}
            accessible
            style={[styles.row, inColumns && styles.sideBySide, place > 0 && styles.ruled]}
          >
            <AppText variant="smallStrong" style={inColumns && (isAmounts ? styles.wide : styles.date)}>
              {label}
            </AppText>
            <AppText variant="small" tone="soft" style={inColumns && !isAmounts && styles.wide}>
              {keepUnitsWithNumbers(text)}
            </AppText>
          </View>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  sideBySide: { flexDirection: 'row' },
  wide: { flex: 1 },
  counts: { gap: space.sm },
  count: { padding: space.md, borderRadius: radius.control, backgroundColor: surfaces.control },
  section: { gap: space.xs, paddingTop: space.sm },
  row: { columnGap: space.md, paddingVertical: space.sm },
  ruled: { borderTopWidth: 1, borderTopColor: lines.soft },
  date: { minWidth: 84 },
});
