/*
 * Shows the headline and confidence of the day's summary beside three of the member's own scales:
 * sleep, energy and hunger. Each scale is checked again before it is drawn, and an unanswered one
 * disappears instead of showing as zero. The button hands over to the longer explanation.
 */
import { StyleSheet, View } from 'react-native';
import { type EveningScaleKey, eveningScaleValue } from '@/lib/dayReview/dayReviewAnswers';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { space } from '@/ui/theme';
import { eveningScales } from '../answers/eveningScales';
import type { EveningScales } from '../records/storedAnswers';
import { eveningColors } from './eveningColors';
import { EveningPanel } from './EveningPanel';
import type { eveningSummary } from './eveningSummary';
import { Marks } from './Marks';

interface SummaryPanelProps {
  /**
   * Derived from the return type of eveningSummary without null, so the caller has to rule out a
   * missing summary before rendering the panel.
   */
  summary: NonNullable<ReturnType<typeof eveningSummary>>;
  answers: EveningScales;
  onWhy: () => void;
}

/** What the service makes of the day, beside what the member felt. */
export function SummaryPanel({ summary, answers, onWhy }: SummaryPanelProps) {
  return (
    <EveningPanel kicker="ВЕРСИЯ СИСТЕМЫ · ПО ДАННЫМ ДНЯ" title={summary.headline} titleLines={5}>
      {!!summary.confidence && (
        <AppText variant="small" color={eveningColors.muted} numberOfLines={2}>
          {summary.confidence}
        </AppText>
      )}
      <View style={styles.scales}>
        <ScaleRow scale="sleep_1_5" answer={answers.sleep_1_5} />
        <ScaleRow scale="energy_1_5" answer={answers.energy_1_5} />
        <ScaleRow scale="hunger_1_5" answer={answers.hunger_1_5} color={eveningColors.hunger} />
      </View>
      <Button compact variant="quiet" label="Почему такой вывод" onPress={onWhy} style={styles.link} />
    </EveningPanel>
  );
}

/**
 * The colour is optional and goes through to the marks; of the three rows, hunger is the one that
 * sets it.
 */
interface ScaleRowProps {
  scale: EveningScaleKey;
  answer: number | null;
  color?: string;
}

/**
 * Grouped as one accessible element, so a screen reader gets a single phrase such as "Голод: 5 из
 * 5" instead of the name and the "5/5" separately.
 */
function ScaleRow({ scale, answer, color }: ScaleRowProps) {
  const value = eveningScaleValue(answer);
  // Leaves before the label is looked up; an empty track would look like a very low mark.
  if (value === null) return null;
  const { label } = eveningScales[scale];
  return (
    <View accessible aria-label={`${label}: ${value} из 5`} style={styles.scale}>
      <AppText variant="small" color={eveningColors.text} style={styles.name}>
        {label}
      </AppText>
      <View style={styles.marks}>
        <Marks filled={value} count={5} color={color} />
      </View>
      <AppText variant="small" color={eveningColors.muted} style={styles.figure}>
        {value}/5
      </AppText>
    </View>
  );
}

/**
 * The name takes a fixed 26% of the row and the marks fill what remains, so the tracks start at
 * the same place whatever the length of the label.
 */
const styles = StyleSheet.create({
  scales: { gap: space.sm },
  scale: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  name: { flexBasis: '26%' },
  marks: { flex: 1 },
  figure: { fontVariant: ['tabular-nums'] },
  link: { marginLeft: -space.lg, marginBottom: -space.sm },
});
