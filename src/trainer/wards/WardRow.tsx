import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { WardRosterCard } from '@/coaching/clients/records/wardDay';
import { trainingLabel } from '@/coaching/kit/trainingLabel';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { radius, space, surfaces, type Tone } from '@/ui/theme';
import { wardTitle } from './wardTitle';

const TARGETS = [
  ['Ккал', 'kcal'],
  ['Б', 'protein'],
  ['Ж', 'fat'],
  ['У', 'carbs'],
] as const;

interface Mark {
  icon: IconName;
  tone: Tone;
  fill: string;
}

const MARKS = new Map<string, Mark>([
  ['completed', { icon: 'check', tone: 'success', fill: surfaces.success }],
  ['skipped', { icon: 'close', tone: 'danger', fill: surfaces.danger }],
  ['partial', { icon: 'circle-half-full', tone: 'warning', fill: surfaces.warning }],
  ['planned', { icon: 'dumbbell', tone: 'soft', fill: surfaces.control }],
]);
const NO_TRAINING: Mark = { icon: 'minus', tone: 'muted', fill: surfaces.control };

interface WardRowProps {
  card: WardRosterCard;
  onPress: (card: WardRosterCard) => void;
}

/** Tells at a glance, while the list still moves, how the ward has trained. */
export const WardRow = memo(function WardRow({ card, onPress }: WardRowProps) {
  const { full_name, phone, training_status: status, percentages } = card;
  const { icon, tone, fill } = MARKS.get(status) ?? NO_TRAINING;
  const targets = TARGETS.map(([label, name]) => `${label}\u00a0${percentText(percentages[name])}`);
  return (
    <Tappable
      aria-label={`Открыть профиль: ${full_name || 'Подопечный'}`}
      accessibilityHint={trainingLabel(status)}
      onPress={() => onPress(card)}
      style={styles.row}
      pressedStyle={styles.pressed}
    >
      <View style={[styles.mark, { backgroundColor: fill }]}>
        <Icon name={icon} tone={tone} />
      </View>
      <View style={styles.texts}>
        <AppText variant="bodyStrong">{wardTitle(card)}</AppText>
        <View style={styles.line}>
          <AppText variant="smallStrong" tone={tone}>
            {trainingLabel(status)}
          </AppText>
          <AppText variant="small" tone="muted">
            {phone || 'Телефон недоступен'}
          </AppText>
        </View>
        <AppText variant="small" tone="soft" style={styles.figures}>
          {`${targets.join('   ')}  ›`}
        </AppText>
      </View>
    </Tappable>
  );
});

const percentText = (percent: number | null) => (percent === null ? '—' : `${Math.round(percent)}%`);

const styles = StyleSheet.create({
  // The highlight reaches a little into the margin, so that the text lines up with what stands above it.
  row: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    gap: space.md,
    marginHorizontal: -space.sm,
    padding: space.sm,
    borderRadius: radius.control,
  },
  pressed: { backgroundColor: surfaces.selected },
  mark: { padding: space.sm, borderRadius: radius.pill },
  texts: { flex: 1, gap: space.xxs },
  line: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.md },
  figures: { fontVariant: ['tabular-nums'] },
});
