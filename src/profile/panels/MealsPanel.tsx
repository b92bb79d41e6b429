/*
 * Asks how many meals a day suit the member and explains the chosen count. The choice is a number
 * held by the parent: a press goes out through `onEdit`, and the heading, tiles and notice change
 * when it returns as `mealsPerDay`.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Notice } from '@/ui/Notice';
import { space } from '@/ui/theme';
import { MEAL_COUNTS } from '../form/choices';
import type { FormChanges } from '../form/profileForm';
import { StepHeader } from './SectionHeader';
import { Tiles } from './Tiles';

export function MealsPanel({
  mealsPerDay,
  onEdit,
}: {
  mealsPerDay: number;
  onEdit: (changes: FormChanges) => void;
}) {
  // A count that isn't among the options gives an empty hint instead of an error. For two meals
  // the hint is continued by ". " and another sentence, so its text must not end in a full stop.
  const hint = MEAL_COUNTS.find(({ value }) => value === mealsPerDay)?.hint ?? '';
  return (
    <>
      <StepHeader title="Приёмы пищи" text="Как разложить КБЖУ по дню" />
      <View style={styles.question}>
        <AppText tone="soft">Сколько удобно принимать?</AppText>
        <AppText variant="bodyStrong" tone="accent">{`${mealsPerDay} в день`}</AppText>
      </View>
      <Tiles
        label="Приёмов пищи в день"
        options={MEAL_COUNTS}
        selected={mealsPerDay}
        minWidth={60}
        onPress={(value) => onEdit({ mealsPerDay: value })}
      >
        {({ value }, tone) => (
          <AppText variant="title" tone={tone}>
            {value}
          </AppText>
        )}
      </Tiles>
      {mealsPerDay === 2 ? (
        <Notice kind="warning" text={`${hint}. Белок и клетчатку придётся закрывать плотнее.`} />
      ) : (
        <Notice icon="silverware-fork-knife" text={hint} />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  question: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    columnGap: space.sm,
    paddingTop: space.sm,
  },
});
