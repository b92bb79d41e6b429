import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatGrouped } from '@/lib/numbers';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Notice } from '@/ui/Notice';
import { Sheet } from '@/ui/Sheet';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { hasRirSignal, workoutIntensity, workoutMinutes, workoutSteps } from '../workout/workoutTexts';
import type { ActivityDay } from './activityDay';

export function DayFigures({ day: { workout, items } }: { day: ActivityDay }) {
  const [helpOpen, setHelpOpen] = useState(false);
  const largeText = useLargeText();
  const steps = workoutSteps(workout);
  const mode = workoutIntensity(workout) || 'ровно';

  return (
    <View style={[styles.cards, !largeText && styles.sideBySide]}>
      <View style={styles.card}>
        {steps > 0 ? (
          <Figure value={formatGrouped(steps)} label="шагов" />
        ) : (
          <Figure value="по режиму" label="ходьба" />
        )}
      </View>
      <View style={styles.card}>
        <Figure value={workoutMinutes(workout) || '—'} label="минут" />
      </View>
      {hasRirSignal(workout, items) ? (
        <Tappable
          aria-label={`${mode}, режим. Что значит RIR`}
          onPress={() => setHelpOpen(true)}
          style={styles.card}
        >
          <Figure value={mode} label="режим" />
          <Icon name="help-circle-outline" tone="accent" size={18} />
        </Tappable>
      ) : (
        <View style={styles.card}>
          <Figure value={mode} label="режим" />
        </View>
      )}
      <Sheet
        open={helpOpen}
        title="Что значит RIR"
        eyebrow="Запас повторений"
        onClose={() => setHelpOpen(false)}
      >
        <AppText tone="soft">
          RIR 3 = оставь примерно 3 повтора в запасе. Это ориентир для рабочих подходов, но главный контроль —
          последний рабочий подход: заканчиваем уверенно, без отказа и без развала техники.
        </AppText>
        <Notice text="Если уже в первом подходе запас меньше заданного, вес или темп сегодня лучше снизить." />
      </Sheet>
    </View>
  );
}

/** The longest value that is still read as a figure and not as words. */
const FIGURE_LENGTH = 8;

function Figure({ value, label }: { value: string; label: string }) {
  return (
    <View style={styles.figure}>
      <AppText variant={value.length > FIGURE_LENGTH ? 'bodyStrong' : 'subheading'}>{value}</AppText>
      <AppText variant="meta" tone="muted">
        {label}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  cards: { gap: space.sm },
  sideBySide: { flexDirection: 'row', flexWrap: 'wrap' },
  card: {
    flexGrow: 1,
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: space.sm,
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.card,
  },
  figure: { flexShrink: 1 },
});
