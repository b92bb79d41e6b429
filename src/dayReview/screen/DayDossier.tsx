/*
 * Lays out one archived day from top to bottom: date and type, headline, memory, causal map, case
 * file, highlights, conclusions, figures and marked names. Everything is read from the single
 * `day` prop, and nothing is loaded or changed here. Most of the parts that may be missing are
 * tested in place, while `MarkedNames` leaves itself out when its list is empty.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import type { IconName } from '@/ui/Icon';
import { radius, selectedLook, space, tones } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { AnswerMetricGrid } from '../archive/AnswerMetricGrid';
import { ArchiveCaseFile } from '../archive/ArchiveCaseFile';
import { ArchiveDossierMemory } from '../archive/ArchiveDossierMemory';
import { fmt } from '../labels/fmt';
import { mapAccuracyText } from '../labels/mapAccuracyText';
import { CausalMapPanel } from '../reading/CausalMapPanel';
import { InsightLine } from '../reading/InsightLine';
import { Prose } from '../reading/Prose';
import { ReadingSection } from '../reading/ReadingSection';
import { shortDate } from '../reading/shortDate';
import { softTone } from '../reading/softTones';
import type { DayReviewArchiveItem } from '../records/dayReviewArchive';
import { FactTiles } from './FactTiles';
import { MarkedNames } from './MarkedBox';

/**
 * These colours tell the lines apart: green for the advice, red for the first fact of the chain,
 * violet for the facts after it.
 */
const { green, red, violet } = vmPremiumTheme.colors;

/**
 * The keys are plain strings, so a tone that is not listed here is no error: the lookup gives
 * undefined and the line falls back to 'chart-bar'.
 */
const HIGHLIGHT_ICONS = new Map<string, IconName>([
  ['good', 'check-circle-outline'],
  ['hot', 'alert-circle-outline'],
]);

/** All that is kept of one saved day. */
export function DayDossier({ day }: { day: DayReviewArchiveItem }) {
  // With large text the header becomes a column, and the titles lose `flex: 1` along with it. In a
  // row that style gives them the width left by the date; in a column it would act on their
  // height.
  const largeText = useLargeText();
  // `!!` before a string or a length matters: an empty string or a 0 would otherwise be the value
  // of the expression, and React Native does not allow bare text or numbers outside a Text. Of the
  // chain of facts no more than three are shown: from five, the first is titled 'первый факт' in
  // red, the next two 'следующий факт' in violet, and the last two are dropped.
  return (
    <View style={styles.dossier}>
      <View style={[styles.header, largeText && styles.stacked]}>
        <View style={styles.date}>
          <AppText variant="figure" tone="accent">
            {shortDate(day.ymd)}
          </AppText>
        </View>
        <View style={!largeText && styles.titles}>
          <AppText variant="eyebrow" tone="accentSoft">
            досье дня
          </AppText>
          <AppText variant="heading" role="heading" aria-level={2}>
            {day.day_type || 'Отмеченный день'}
          </AppText>
        </View>
      </View>
      {!!day.headline && <Prose>{day.headline}</Prose>}
      <ArchiveDossierMemory item={day} />
      {day.causal_map && <CausalMapPanel map={day.causal_map} />}
      <ArchiveCaseFile item={day} />
      {!!day.archive_highlights.length && (
        <ReadingSection kicker="наблюдения архива">
          {day.archive_highlights.map(({ tone, title, body }, index) => (
            <InsightLine
              key={index}
              icon={HIGHLIGHT_ICONS.get(tone) ?? 'chart-bar'}
              title={title || 'наблюдение архива'}
              body={body}
              tone={softTone(tone).color}
            />
          ))}
        </ReadingSection>
      )}
      {!!day.reason && (
        <InsightLine icon="map-marker-path" title="почему сделан такой вывод" body={day.reason} />
      )}
      {!!day.advice && (
        <InsightLine icon="target" title="что забрать завтра" body={day.advice} tone={green} />
      )}
      {day.chaos_chain.slice(0, 3).map((fact, index) => (
        <InsightLine
          key={index}
          icon="vector-polyline"
          title={index === 0 ? 'первый факт' : 'следующий факт'}
          body={fact}
          tone={index === 0 ? red : violet}
        />
      ))}
      <FactTiles
        facts={[
          { value: mapAccuracyText(day.map_accuracy), label: 'точность' },
          { value: fmt(day.movement.steps), label: 'шагов' },
        ]}
      />
      <AnswerMetricGrid metrics={day.answer_metrics} />
      <MarkedNames label="сладкие продукты или напитки" names={day.fast_carb_examples} />
      <MarkedNames label="открытые места" names={day.missing_meal_slots} />
    </View>
  );
}

/**
 * In `date` the shared `selectedLook` is spread first, so that the padding and border written
 * after it win where both set the same property. Moving the spread to the end would turn that
 * round.
 */
const styles = StyleSheet.create({
  // A heavy line: the history is long, and the screen scrolls to where a day begins.
  dossier: {
    gap: space.lg,
    paddingTop: space.xl,
    borderTopWidth: 2,
    borderTopColor: tones.accent,
  },
  header: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  stacked: { flexDirection: 'column', alignItems: 'flex-start' },
  date: {
    ...selectedLook,
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderWidth: 1,
    borderRadius: radius.row,
  },
  titles: { flex: 1 },
});
