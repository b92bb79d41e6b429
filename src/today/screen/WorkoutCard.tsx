import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { IconRing } from '@/ui/IconRing';
import { Onward } from '@/ui/Onward';
import { Tappable } from '@/ui/Tappable';
import { lines, space, type Tone } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import type { WorkoutSummary } from './workoutSummary';

const ASSESSMENT_NOTES = { due: 'Можно провести сегодня', later: 'Запланирована на завтра' };

interface WorkoutCardProps {
  workout: WorkoutSummary;
  /** The check of the strength level, if one is planned. */
  assessment: keyof typeof ASSESSMENT_NOTES | null;
  onOpen: () => void;
  onOpenStrength: () => void;
}

export function WorkoutCard({ workout, assessment, onOpen, onOpenStrength }: WorkoutCardProps) {
  const largeText = useLargeText();
  return (
    <VmPremiumPanel variant="workout" contentStyle={styles.panel}>
      <Tappable onPress={onOpen} style={[styles.head, largeText && styles.stacked]}>
        <View style={styles.subject}>
          <IconRing name="walk" />
          <View style={styles.words}>
            <AppText variant="eyebrow" tone="accentSoft">
              Тренировка
            </AppText>
            <AppText variant="subheading">{workout.title}</AppText>
            <AppText variant="small" tone="muted">
              {workout.meta}
            </AppText>
          </View>
        </View>
        <View style={largeText && styles.atEnd}>
          <Onward word="Открыть" />
        </View>
      </Tappable>
      {assessment && (
        <StrengthRow
          icon="clipboard-pulse-outline"
          tone="warning"
          title="Проверка силового уровня"
          note={ASSESSMENT_NOTES[assessment]}
          onPress={() => router.push('/strength-assessment')}
        />
      )}
      {workout.strengthDay && (
        <StrengthRow
          icon="weight-lifter"
          tone="accent"
          title="Силовой блок · цель и рабочие веса"
          onPress={onOpenStrength}
        />
      )}
      {workout.previewLines.length > 0 && (
        <Tappable onPress={onOpen} style={[styles.section, styles.preview]}>
          {workout.previewLines.map((line, position) => (
            <AppText key={position} variant="small" tone="muted" numberOfLines={1}>
              {line}
            </AppText>
          ))}
        </Tappable>
      )}
    </VmPremiumPanel>
  );
}

interface StrengthRowProps {
  icon: IconName;
  tone: Tone;
  title: string;
  note?: string;
  onPress: () => void;
}

function StrengthRow({ icon, tone, title, note, onPress }: StrengthRowProps) {
  return (
    <Tappable onPress={onPress} style={[styles.section, styles.row]}>
      <Icon name={icon} tone={tone} />
      <View style={styles.words}>
        <AppText variant="smallStrong" tone="soft">
          {title}
        </AppText>
        {!!note && (
          <AppText variant="meta" tone={tone}>
            {note}
          </AppText>
        )}
      </View>
      <Onward />
    </Tappable>
  );
}

const styles = StyleSheet.create({
  // Keeps the text clear of the panel's ornament.
  panel: { paddingBottom: space.xl },
  atEnd: { alignSelf: 'flex-end' },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.sm, padding: space.lg },
  stacked: { flexDirection: 'column', alignItems: 'stretch' },
  subject: { flexGrow: 1, flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: space.md },
  words: { flex: 1 },
  section: {
    marginHorizontal: space.lg,
    paddingVertical: space.sm,
    borderTopWidth: 1,
    borderTopColor: lines.soft,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  preview: { gap: space.xs, paddingVertical: space.md },
});
