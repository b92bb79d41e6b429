import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { lines, radius, space, tones } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { DayReviewNarrative } from '../records/dayReviewNarrative';
import { Prose } from './Prose';
import { ReadingSection } from './ReadingSection';
import { highlightToneColor } from './readingTones';
import { Tag } from './Tag';

type CausalMap = NonNullable<DayReviewNarrative['causal_map']>;

/** How the facts of a day led to its reading, and what follows from them. */
export function CausalMapPanel({ map }: { map: CausalMap }) {
  const { pivot, next } = map;
  const steps = map.steps.slice(0, 4);
  if (!steps.length && !pivot.body && !next.body) return null;
  return (
    <ReadingSection
      framed
      kicker={map.title || 'на чём основан вывод'}
      title={map.headline || 'как день дошёл до вывода'}
      icon="source-branch"
    >
      {!!steps.length && (
        <View>
          {steps.map((step, index) => (
            <Step key={index} step={step} last={index === steps.length - 1} />
          ))}
        </View>
      )}
      {!!pivot.body && (
        <View style={styles.pivot}>
          <View style={styles.pivotTitle}>
            <Icon name="map-marker-path" tone="onAccent" />
            <AppText variant="bodyStrong" tone="onAccent" style={styles.flexible}>
              {pivot.title || 'ключевой факт'}
            </AppText>
          </View>
          <Prose tone="onAccent">{pivot.body}</Prose>
        </View>
      )}
      {!!next.body && (
        <View style={styles.next}>
          <View style={styles.pivotTitle}>
            <Icon name="target" tone="success" />
            <AppText variant="bodyStrong" tone="success" style={styles.flexible}>
              {next.title || 'следующий ход'}
            </AppText>
          </View>
          <Prose>{next.body}</Prose>
        </View>
      )}
    </ReadingSection>
  );
}

function Step({ step, last }: { step: CausalMap['steps'][number]; last: boolean }) {
  const largeText = useLargeText();
  const color = highlightToneColor(step.tone);
  return (
    <View style={styles.step}>
      {!largeText && (
        <View style={styles.rail}>
          <View style={[styles.dot, { backgroundColor: color }]} />
          {!last && <View testID="link" style={styles.link} />}
        </View>
      )}
      <View style={[styles.texts, !last && styles.apart]}>
        <View style={styles.marks}>
          <Tag text={step.label || 'факт'} color={color} />
          {!!step.evidence && (
            <AppText variant="eyebrow" tone="muted" style={styles.evidence}>
              {step.evidence}
            </AppText>
          )}
        </View>
        <AppText variant="bodyStrong">{step.title || 'условие дня'}</AppText>
        {!!step.body && <Prose>{step.body}</Prose>}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  step: { flexDirection: 'row', gap: space.md },
  rail: { alignItems: 'center', width: 10 },
  // Level with the middle of the label beside it.
  dot: { width: 10, height: 10, marginTop: 7, borderRadius: radius.pill },
  link: { flex: 1, width: 1, marginTop: 7, backgroundColor: lines.accent },
  texts: { flex: 1, gap: space.xs },
  apart: { paddingBottom: space.xl },
  marks: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: space.sm,
    marginBottom: space.xxs,
  },
  evidence: { flexShrink: 1 },
  pivot: { gap: space.xs, padding: space.md, borderRadius: radius.row, backgroundColor: tones.accent },
  pivotTitle: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  flexible: { flex: 1 },
  next: { gap: space.xs },
});
