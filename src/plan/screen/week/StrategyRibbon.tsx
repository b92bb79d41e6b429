/*
 * Shows the week's strategy as a ribbon that the handle opens and closes. One ribbon object from
 * useRibbon is shared by the handle and the panel, so both follow the same phase. StrategyPanel
 * fills the panel with a title, an optional percentage, the start of the summary and two topics,
 * and lays them out in rows or in a stack depending on the text size.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { RibbonHandle, RibbonPanel } from '@/ui/Ribbon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useRibbon } from '@/ui/useRibbon';
import type { WeekStrategyRibbonContent } from './ribbonContent';

export function StrategyRibbon({ content }: { content: WeekStrategyRibbonContent }) {
  // Create it once and pass the same object to both parts: with a second one, the handle would
  // toggle a state that the panel does not see.
  const ribbon = useRibbon();
  // Every phase other than 'open' counts as closed here, so the arrow and the expanded state that
  // is read aloud change together.
  const isOpen = ribbon.phase === 'open';
  return (
    <View>
      <RibbonHandle
        ribbon={ribbon}
        aria-label="Стратегия недели"
        aria-expanded={isOpen}
        style={styles.handle}
        onPress={ribbon.toggle}
      >
        <View style={styles.arc}>
          <View style={styles.dash} />
          <Icon name={isOpen ? 'chevron-down' : 'chevron-up'} size={18} tone="accent" />
          <View style={styles.dash} />
        </View>
        <AppText variant="meta" tone="accentSoft">
          стратегия недели
        </AppText>
      </RibbonHandle>
      <RibbonPanel ribbon={ribbon}>
        <StrategyPanel content={content} onPress={ribbon.close} />
      </RibbonPanel>
    </View>
  );
}

/**
 * The whole panel is one button. It gets close and not toggle, so a press here can never open the
 * ribbon again.
 */
function StrategyPanel({ content, onPress }: { content: WeekStrategyRibbonContent; onPress: () => void }) {
  const largeText = useLargeText();
  // Our own explanation runs to seven paragraphs, and large text lifts every limit on lines.
  const [summary] = content.summary.split('\n\n');
  // Splitting an empty summary gives one empty string, so the checks with !! skip that block and
  // the percentage when there is no text. They must yield a boolean, since React Native does not
  // accept a bare string inside a View. With large text the compass and the divider go, and the
  // topics stand one above the other.
  return (
    <Tappable accessibilityHint="Свернуть" style={styles.panel} onPress={onPress}>
      <View style={!largeText && styles.head}>
        {!largeText && <Icon name="compass-outline" tone="accent" />}
        <AppText variant="smallStrong" numberOfLines={1} style={!largeText && styles.column}>
          {content.title}
        </AppText>
        {!!content.responsePercentText && (
          <View style={largeText ? styles.head : styles.badge}>
            <AppText variant="subheading" tone="accent">
              {content.responsePercentText}
            </AppText>
            <AppText variant="meta" tone="muted">
              индекс тела
            </AppText>
          </View>
        )}
      </View>
      {!!summary && (
        <AppText variant="small" tone="soft" numberOfLines={4}>
          {summary}
        </AppText>
      )}
      <View style={[styles.topics, !largeText && styles.columns]}>
        <Topic name="Еда" line={content.primaryFoodLine} inColumn={!largeText} />
        {!largeText && <View style={styles.divider} />}
        <Topic name="Тренировки" line={content.primaryTrainingLine} inColumn={!largeText} />
      </View>
    </Tappable>
  );
}

/**
 * In a row each topic takes flex 1, which gives both the same width however long their lines are.
 * In a stack that style is left out, because there it would act on the height.
 */
function Topic({ name, line, inColumn }: { name: string; line: string; inColumn: boolean }) {
  return (
    <View style={[styles.topic, inColumn && styles.column]}>
      <AppText variant="eyebrow" tone="accentSoft">
        {name}
      </AppText>
      <AppText variant="small" tone="soft" numberOfLines={5}>
        {line}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  handle: { alignItems: 'center', paddingHorizontal: space.xl },
  arc: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  dash: { width: 20, height: 2, borderRadius: radius.pill, backgroundColor: lines.accent },
  panel: { gap: space.sm, padding: space.md, borderRadius: radius.row, backgroundColor: surfaces.control },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  badge: { alignItems: 'center' },
  topics: { gap: space.md, paddingTop: space.md, borderTopWidth: 1, borderTopColor: lines.soft },
  columns: { flexDirection: 'row' },
  divider: { width: 1, backgroundColor: lines.soft },
  topic: { gap: space.xxs },
  column: { flex: 1 },
});
