/*
 * Walks the reader from the facts of the day to its conclusion: a rail of steps, then the key
 * fact, then the next move. Each of the three parts is drawn only if it has something to say, and
 * the headings have stock wording for when the map brings none. `Step` draws one entry of the
 * rail, and a single colour taken from its tone joins its tag to the rail.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { space } from '@/ui/theme';
import type { DayReviewNarrative } from '../records/dayReviewNarrative';
import { AccentBlock } from './AccentBlock';
import { Prose } from './Prose';
import { RailStep } from './RailStep';
import { ReadingSection } from './ReadingSection';
import { highlightToneColor } from './readingTones';
import { Tag } from './Tag';

type CausalMap = NonNullable<DayReviewNarrative['causal_map']>;

/** How the facts of a day led to its reading, and what follows from them. */
export function CausalMapPanel({ map }: { map: CausalMap }) {
  const { pivot, next } = map;
  // Cut before drawing, so that `last` is counted on what is shown: of six steps the fourth, index
  // 3, is last.
  const steps = map.steps.slice(0, 4);
  // Only a body makes the pivot or the next move count; with no steps, titles alone leave nothing
  // drawn.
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
        <AccentBlock icon="map-marker-path" title={pivot.title || 'ключевой факт'} body={pivot.body} />
      )}
      {!!next.body && (
        <View style={styles.next}>
          <View style={styles.nextTitle}>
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
  const color = highlightToneColor(step.tone);
  // The label and the title have fallbacks, so a step with neither still reads as one; evidence
  // and body are left out when empty.
  return (
    <RailStep color={color} last={last}>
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
    </RailStep>
  );
}

const styles = StyleSheet.create({
  marks: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: space.sm,
    marginBottom: space.xxs,
  },
  evidence: { flexShrink: 1 },
  next: { gap: space.xs },
  nextTitle: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  flexible: { flex: 1 },
});
