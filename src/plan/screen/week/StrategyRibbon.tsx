import { Animated, StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { WeekStrategyRibbonContent } from './ribbonContent';
import { useRibbon } from './useRibbon';

export function StrategyRibbon({ content }: { content: WeekStrategyRibbonContent }) {
  const { phase, fraction, panelHeight, panHandlers, toggle, close, measurePanel } = useRibbon();
  const isOpen = phase === 'open';
  const revealed = {
    height: Animated.multiply(fraction, panelHeight),
    opacity: fraction.interpolate({ inputRange: [0, 0.22, 1], outputRange: [0, 0.35, 1] }),
    transform: [{ translateY: fraction.interpolate({ inputRange: [0, 1], outputRange: [-18, 0] }) }],
  };

  return (
    <View>
      <View style={[styles.grip, notForTheBrowser]} {...panHandlers}>
        <Tappable
          {...holdsTheScroll}
          aria-label="Стратегия недели"
          aria-expanded={isOpen}
          style={styles.handle}
          onPress={toggle}
        >
          <View style={styles.arc}>
            <View style={styles.dash} />
            <Icon name={isOpen ? 'chevron-down' : 'chevron-up'} size={18} tone="accent" />
            <View style={styles.dash} />
          </View>
          <AppText variant="meta" tone="accentSoft">
            стратегия недели
          </AppText>
        </Tappable>
      </View>
      {phase !== 'closed' && (
        <Animated.View style={[styles.revealed, revealed]}>
          <View style={styles.measured} onLayout={measurePanel}>
            <StrategyPanel content={content} onPress={close} />
          </View>
        </Animated.View>
      )}
    </View>
  );
}

function StrategyPanel({ content, onPress }: { content: WeekStrategyRibbonContent; onPress: () => void }) {
  const largeText = useLargeText();
  // Our own explanation runs to seven paragraphs, and large text lifts every limit on lines.
  const [summary] = content.summary.split('\n\n');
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

// Without these a browser takes the drag for scrolling or for selecting text.
const notForTheBrowser: object = { touchAction: 'none', userSelect: 'none' };

// Android's scroll view would take a quick pull before the ribbon has heard of it. Pressable's types lack the prop.
const holdsTheScroll: object = { blockNativeResponder: true };

const styles = StyleSheet.create({
  // Narrow, so that a finger that means to scroll the screen seldom lands on it.
  grip: { alignSelf: 'center' },
  handle: { alignItems: 'center', paddingHorizontal: space.xl },
  arc: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  dash: { width: 20, height: 2, borderRadius: radius.pill, backgroundColor: lines.accent },
  revealed: { overflow: 'hidden' },
  measured: { position: 'absolute', top: 0, left: space.sm, right: space.sm, paddingBottom: space.xs },
  panel: { gap: space.sm, padding: space.md, borderRadius: radius.row, backgroundColor: surfaces.control },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  badge: { alignItems: 'center' },
  topics: { gap: space.md, paddingTop: space.md, borderTopWidth: 1, borderTopColor: lines.soft },
  columns: { flexDirection: 'row' },
  divider: { width: 1, backgroundColor: lines.soft },
  topic: { gap: space.xxs },
  column: { flex: 1 },
});
