import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { IconRing } from '@/ui/IconRing';
import { Tappable } from '@/ui/Tappable';
import { lines, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { field } from '../workout/fields';
import {
  nutritionLine,
  strategyLine,
  strengthWorkWeightLine,
  workingWeightHelpText,
  workoutKindRu,
} from '../workout/workoutTexts';
import type { ActivityDay } from './activityDay';

const ICONS = new Map<string, IconName>([
  ['Силовая', 'dumbbell'],
  ['Ходьба', 'walk'],
]);

const USUAL_STRATEGY =
  'День построен как часть недельной стратегии: нагрузка, восстановление и питание должны работать вместе, без резкого скачка объёма.';

export function StrategyCard({ day: { fields, workout, items } }: { day: ActivityDay }) {
  const [open, setOpen] = useState(false);
  const largeText = useLargeText();
  const kind = workoutKindRu(workout);
  const focusTitle = field(workout.strength_focus, 'exercise_title', 'title');

  return (
    <Card variant="instrument">
      <Tappable aria-expanded={open} onPress={() => setOpen(!open)} style={styles.summary}>
        <View style={styles.head}>
          {!largeText && <IconRing name={ICONS.get(kind) ?? 'shoe-sneaker'} />}
          <View style={styles.titles}>
            <AppText variant="eyebrow" tone="accent">
              Стратегия тренировки
            </AppText>
            <AppText variant="subheading">{kind}</AppText>
          </View>
          <Icon name={open ? 'chevron-up' : 'chevron-down'} />
        </View>
        <AppText variant="small" tone="soft">
          {strategyLine(fields, workout) || USUAL_STRATEGY}
        </AppText>
      </Tappable>
      {open && (
        <Appear style={styles.drawer}>
          <Advice
            title="Рабочий вес сегодня"
            text={strengthWorkWeightLine(workout.strength_focus, items)}
            help={workingWeightHelpText(workout, items)}
          />
          {!!focusTitle && (
            <Advice
              title="Силовой фокус"
              text={`Сегодня держим в фокусе: ${focusTitle}. Если показатели падают, снижаем попытку, а не ломаем технику.`}
            />
          )}
          <Advice title="Связь с питанием" text={nutritionLine(workout)} />
        </Appear>
      )}
    </Card>
  );
}

function Advice({ title, text, help }: { title: string; text: string; help?: string }) {
  return (
    <View style={styles.advice}>
      <AppText variant="smallStrong">{title}</AppText>
      <AppText variant="small" tone="soft">
        {text}
      </AppText>
      {!!help && (
        <AppText variant="meta" tone="muted">
          {help}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  summary: { gap: space.sm },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  titles: { flex: 1 },
  drawer: { gap: space.md },
  advice: { gap: space.xs, paddingTop: space.md, borderTopWidth: 1, borderTopColor: lines.soft },
});
