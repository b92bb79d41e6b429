/*
 * Shows the averages of a period's check-ins as pills, under a verdict on how well the plan was
 * kept. The adherence average is turned into a percent once, and both its pill and the verdict in
 * the header read that number. Averages that are null leave no pill; when none is left, a sentence
 * takes their place, while the last note is shown either way.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { space, tones } from '@/ui/theme';
import { fmtNum } from '../figureTexts';
import type { CheckinTrends } from '../records/progressCheckin';
import { Pill, Pills } from './Pill';
import { formatWhole } from './weekFigures';

/** How the last evenings went, on the average. */
export function TrendsBlock({ trends }: { trends: CheckinTrends }) {
  const { adherence_1_5: adherence, steps, hunger_1_5, mood_1_5, energy_1_5 } = trends.avg;
  // From 1 to 5 becomes from 0 to 100.
  const percent = adherence === null ? null : (adherence - 1) * 25;
  const scales = [
    ['Голод', hunger_1_5],
    ['Настроение', mood_1_5],
    ['Энергия', energy_1_5],
  ] as const;
  // A null average yields false, which the filter drops, while a mean of 0 would stay. The texts
  // can serve as React keys because each begins with a different name.
  const chips = [
    percent !== null && `Соблюдение: ~${fmtNum(percent, 0)}%`,
    steps !== null && `Шаги: ~${formatWhole(steps)}/день`,
    ...scales.map(([name, mean]) => mean !== null && `${name}: ~${fmtNum(mean)}/5`),
  ].filter((chip) => chip !== false);
  const notes = trends.last?.notes;

  return (
    <Card>
      <View style={styles.header}>
        <View style={styles.title}>
          <Icon name="chart-line" tone="accent" />
          <AppText variant="bodyStrong" role="heading" aria-level={2}>
            Тренды недели
          </AppText>
        </View>
        <Pill {...verdictOn(percent)} />
      </View>
      {chips.length > 0 ? (
        <Pills>
          {chips.map((chip) => (
            <Pill key={chip} text={chip} />
          ))}
        </Pills>
      ) : (
        <AppText variant="small" tone="muted">
          Нет чек-инов за период.
        </AppText>
      )}
      {!!notes && (
        <AppText variant="small" tone="soft">
          Заметка: <AppText variant="smallStrong">{notes}</AppText>
        </AppText>
      )}
    </Card>
  );
}

/**
 * Judges the percent before it is formatted for the pill, and both limits belong to the better
 * verdict: an average of 4 gives 75 and "Неплохо", 3 gives 50 and "Просадка".
 */
function verdictOn(percent: number | null) {
  if (percent === null) return { text: 'Нет данных', color: tones.muted };
  if (percent >= 80) return { text: 'Стабильно', color: tones.success };
  if (percent >= 60) return { text: 'Неплохо', color: tones.warning };
  return { text: 'Просадка', color: tones.danger };
}

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: space.sm,
  },
  title: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
});
