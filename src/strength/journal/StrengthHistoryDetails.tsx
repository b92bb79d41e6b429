/*
 * Lays out one saved check-in in full: the exercise and date, each set with its plan and result,
 * then body weight, reserve and note where present. It only reads the entry and leaves the wording
 * of sets and dates to the journal's formatters.
 */
import { View } from 'react-native';
import type { StrengthCheckin } from '@/lib/strength/checkinsClient';
import { AppText } from '@/ui/AppText';
import { looks } from '../looks';
import { dateLabel, plannedLine, setLine } from './journalFormats';

export function StrengthHistoryDetails({ entry }: { entry: StrengthCheckin }) {
  // Optional lines vanish with their value. Body weight is compared with null alone, while an
  // empty plan line, reserve or note is dropped by its truthiness. The title gives way to the
  // exercise id only when it is null or undefined, and an entry without sets still shows the rest.
  return (
    <>
      <View style={looks.tight}>
        <AppText variant="subheading" role="heading" aria-level={2}>
          {entry.exercise_title ?? entry.exercise_id}
        </AppText>
        <AppText tone="soft">
          {dateLabel(entry.day_ymd)} · {entry.done ? 'Тренировался' : 'Не тренировался'}
        </AppText>
        <AppText variant="small" tone="muted">
          План и результат на дату тренировки
        </AppText>
      </View>
      {entry.sets.map((set, at) => (
        <View key={at} style={looks.box}>
          <AppText variant="smallStrong" tone="accent">
            Подход {set.set_number}
          </AppText>
          {!!plannedLine(set) && (
            <AppText variant="small" tone="muted">
              План: {plannedLine(set)}
            </AppText>
          )}
          {/* The sets of a skipped day only repeat the plan. */}
          {entry.done && <AppText variant="bodyStrong">Факт: {setLine(set, 'actual')}</AppText>}
        </View>
      ))}
      {entry.body_weight_kg !== null && <AppText tone="soft">Свой вес: {entry.body_weight_kg} кг</AppText>}
      {!!entry.reserve_reps && <AppText tone="soft">Запас: {entry.reserve_reps} повторения</AppText>}
      {!!entry.note && <AppText>{entry.note}</AppText>}
    </>
  );
}
