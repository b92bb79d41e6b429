/*
 * Gathers from the narrative what ties the reading to this member: tiles of short signals, the
 * day's driver or else the main evidence, a feature or two and one similar day. The driver decides
 * the mix: with it, the evidence is dropped and one feature is kept; without it, the evidence and
 * up to two features fill its place. The `evidence` prop feeds only the first tile.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { StepNumber } from '@/ui/StepNumber';
import { space } from '@/ui/theme';
import { Tile, Tiles } from '@/ui/Tiles';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { mapAccuracyText } from '../labels/mapAccuracyText';
import type { DayEvidence } from '../records/dayEvidence';
import type { DayReviewNarrative } from '../records/dayReviewNarrative';
import { IconLine } from './IconLine';
import { Prose } from './Prose';
import { PartHeading, ReadingSection } from './ReadingSection';
import { shortDate } from './shortDate';

interface PersonalMirrorPanelProps {
  narrative: DayReviewNarrative;
  evidence: DayEvidence | null;
}

/** Why today's reading fits this member in particular. */
export function PersonalMirrorPanel({ narrative, evidence }: PersonalMirrorPanelProps) {
  const { behavior_signature: signature, deep_reading: deep } = narrative;
  // The reveal stands above already: what only repeats it is left out.
  const unlessRevealed = (text: string) => (text === narrative.reveal_frame.body ? '' : text);
  // Only an exact repeat counts: a text that differs by one character is kept. A repeat becomes
  // '', which the lines below treat as no driver at all.
  const driver = unlessRevealed(signature.driver);
  const leverage = unlessRevealed(signature.leverage);
  const features = narrative.personal_features.slice(0, driver ? 1 : 2);
  // An empty trail gives undefined here, as does a narrative without a deep reading, and the block
  // is then left out.
  const mainEvidence = driver ? undefined : deep?.evidence_trail[0];
  const confidence = deep?.confidence_label || deep?.confidence;
  const similarDay = narrative.similar_days[0];
  // The food tile has text whatever happens, so it is no reason to show the panel. Leverage is not
  // asked about either, since it is shown only with a driver.
  if (!features.length && !mainEvidence && !similarDay && !confidence && !driver) return null;

  // An empty accuracy still gives «точность скрыта», so the first tile is always there. The other
  // two go when their value is empty: a similar day whose date comes out empty loses its tile but
  // keeps its line below, as «Похоже на день: …».
  const signals = [
    { label: 'питание', value: mapAccuracyText(evidence?.nutrition.map_accuracy ?? '') },
    { label: 'уверенность', value: confidence },
    { label: 'похожий день', value: similarDay && shortDate(similarDay.ymd) },
  ];
  return (
    <ReadingSection icon="fingerprint" kicker="личный отпечаток" title="почему это похоже именно на тебя">
      <Prose>
        Карта не сравнивает тебя со средним человеком. Она связывает твой сон, голод, учёт питания, движение и
        похожие дни.
      </Prose>
      <Tiles>
        {signals.map(
          ({ label, value }) =>
            !!value && (
              <Tile key={label}>
                <AppText variant="bodyStrong">{value}</AppText>
                <AppText variant="eyebrow" tone="muted">
                  {label}
                </AppText>
              </Tile>
            ),
        )}
      </Tiles>
      {!!driver && (
        <View style={styles.block}>
          <PartHeading>{signature.title || 'тип дня'}</PartHeading>
          <Prose>{driver}</Prose>
          {!!leverage && <IconLine icon="key-variant">{leverage}</IconLine>}
        </View>
      )}
      {!!mainEvidence && (
        <View style={styles.block}>
          <PartHeading>главная улика</PartHeading>
          <AppText variant="bodyStrong">{mainEvidence.title || 'данные дня'}</AppText>
          {!!mainEvidence.body && <Prose>{mainEvidence.body}</Prose>}
        </View>
      )}
      {features.map((feature, index) => (
        <View key={index} style={styles.line}>
          <StepNumber number={index + 1} />
          <Prose style={styles.flexible}>{feature}</Prose>
        </View>
      ))}
      {!!similarDay && (
        <IconLine icon="history" iconColor={vmPremiumTheme.colors.violet}>
          {`Похоже на ${shortDate(similarDay.ymd) || 'день'}: ${similarDay.day_type || 'там был похожий рисунок дня'}.`}
        </IconLine>
      )}
    </ReadingSection>
  );
}

/**
 * `flexible` keeps a long feature in the width left by its number, so it wraps there.
 */
const styles = StyleSheet.create({
  block: { gap: space.xs },
  line: { flexDirection: 'row', gap: space.md },
  flexible: { flex: 1 },
});
