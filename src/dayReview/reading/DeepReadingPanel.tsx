/*
 * Shows a reading's headline and keeps its grounds behind a gate. The panel owns the `open` flag:
 * `Gate` only reports the press, and `Grounds` is mounted while the flag is set. `Grounds` runs
 * through the evidence, then the nuances, then the layers, and shared helpers map each tone or
 * kind to a colour.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import type { IconName } from '@/ui/Icon';
import { space } from '@/ui/theme';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { DayReviewNarrative } from '../records/dayReviewNarrative';
import { Gate } from './Gate';
import { InsightLine } from './InsightLine';
import { Prose } from './Prose';
import { PartHeading, ReadingSection } from './ReadingSection';
import { highlightToneColor, trailKindColor, trailKindLabel } from './readingTones';
import { Tag } from './Tag';

type DeepReading = NonNullable<DayReviewNarrative['deep_reading']>;

/**
 * Other tones fall back to the fingerprint where the layers are drawn; typing the keys as `string`
 * lets any tone be looked up.
 */
const LAYER_ICONS = new Map<string, IconName>([
  ['hot', 'alert-circle-outline'],
  ['good', 'check-circle-outline'],
]);

/** The explanation in detail. What it rests on is shown on demand. */
export function DeepReadingPanel({ reading }: { reading: DeepReading }) {
  const [open, setOpen] = useState(false);
  const { headline, evidence_trail, nuance, layers } = reading;
  // Evidence and nuance alone do not bring up the panel: it needs a headline or at least one
  // layer.
  if (!headline && !layers.length) return null;

  // The label goes before the plain value. If both are empty, no «уверенность:» is written with
  // nothing after it.
  const confidence = reading.confidence_label || reading.confidence;
  // Counts everything `Grounds` would list: 3 facts, 2 nuances and 1 layer make 6. At 0 the
  // headline stands alone, without a gate.
  const count = evidence_trail.length + nuance.length + layers.length;
  return (
    <ReadingSection
      kicker={reading.title || 'подробное объяснение'}
      note={confidence && `уверенность: ${confidence}`}
      icon="layers-search"
      iconColor={vmPremiumTheme.colors.violet}
    >
      {!!headline && <AppText variant="subheading">{headline}</AppText>}
      {count > 0 && (
        <Gate
          open={open}
          icon="file-search-outline"
          text={open ? 'Скрыть доказательства' : 'Раскрыть доказательства'}
          label={open ? 'Скрыть доказательства глубокого слоя' : 'Раскрыть доказательства глубокого слоя'}
          count={count}
          onPress={() => setOpen(!open)}
        />
      )}
      {open && <Grounds {...reading} />}
    </ReadingSection>
  );
}

function Grounds({ evidence_trail, nuance, layers }: DeepReading) {
  // The first two lists bring their heading only when they have entries. Items are keyed by place,
  // so equal titles do not clash.
  return (
    <Appear style={styles.grounds}>
      {!!evidence_trail.length && <PartHeading>на каких данных основан вывод</PartHeading>}
      {evidence_trail.map(({ kind, title, body }, index) => (
        <View key={index} style={styles.note}>
          <Tag text={trailKindLabel(kind)} color={trailKindColor(kind)} />
          <AppText variant="bodyStrong">{title || 'факт'}</AppText>
          {!!body && <Prose>{body}</Prose>}
        </View>
      ))}

      {!!nuance.length && <PartHeading>двойное дно</PartHeading>}
      {nuance.map(({ tone, title, body }, index) => (
        <View key={index} style={[styles.nuance, { borderLeftColor: highlightToneColor(tone) }]}>
          <AppText variant="bodyStrong">{title || 'нюанс'}</AppText>
          {!!body && <Prose>{body}</Prose>}
        </View>
      ))}

      {layers.map(({ tone, title, body }, index) => (
        <InsightLine
          key={index}
          icon={LAYER_ICONS.get(tone) ?? 'fingerprint'}
          title={title || 'объяснение'}
          body={body}
          tone={highlightToneColor(tone)}
        />
      ))}
    </Appear>
  );
}

const styles = StyleSheet.create({
  grounds: { gap: space.lg },
  note: { gap: space.xs },
  nuance: { gap: space.xs, paddingLeft: space.md, borderLeftWidth: 2 },
});
