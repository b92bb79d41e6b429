/*
 * Renders one plan day as a page: a summary, the food and the training. The address parameters
 * feed a store made once for the page, and the state read from it decides between the loading
 * line, the error and the cards. The cards call the store's actions, and the new state flows back
 * down through their props.
 */
import { useLocalSearchParams } from 'expo-router';
import { useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { getExperienceStr, getGoalStr } from '@/plan/profileParams';
import { readRecord, readText } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { EmptyState } from '@/ui/EmptyState';
import { goBack } from '@/ui/goBack';
import { Loading } from '@/ui/Loading';
import { Screen } from '@/ui/Screen';
import { createFormerDay } from './createFormerDay';
import { type FormerDayState, readDayAddress } from './formerDayState';
import { NutritionCard } from './NutritionCard';
import { RirHelpRow } from './RirHelpRow';
import { TrainingCard } from './TrainingCard';

const leave = () => goBack('/plan');

/** One day of the plan on a page of its own. No member reaches it: links to a day lead to the plan tab. */
export function LegacyPlanDayScreenDisabled() {
  const address = useLocalSearchParams();
  // The initializer runs on the first render alone, so the store outlives later changes of
  // address; those reach it through `setAddress`.
  const [formerDay] = useState(() => createFormerDay(readDayAddress(address)));
  const { actions } = formerDay;
  const state = useSyncExternalStore(formerDay.subscribe, formerDay.get);
  // Effects run in the order they are written, so the store is opened before it gets the address.
  // What `open` returns goes to React as the effect's cleanup.
  useLayoutEffect(() => formerDay.open(), [formerDay]);
  useLayoutEffect(() => actions.setAddress(readDayAddress(address)), [actions, address]);

  if (state.loading)
    return (
      <Screen>
        <Loading text="Загружаю день…" />
      </Screen>
    );
  if (state.error)
    return (
      <Screen onBack={leave}>
        <EmptyState icon="cloud-alert-outline" title="Ошибка" text={state.error} />
      </Screen>
    );
  return (
    <Screen onBack={leave}>
      <Hero {...state} />
      <NutritionCard state={state} actions={actions} />
      <TrainingCard
        workout={readRecord(state.day?.workout)}
        isOpen={state.isTrainingOpen}
        onToggle={actions.toggleTraining}
      />
    </Screen>
  );
}

function Hero({ dayNumber, ymd, profile, day }: FormerDayState) {
  const { intensity, intensity_help } = readRecord(day?.workout);
  return (
    <Card variant="instrument">
      <AppText variant="eyebrow" tone="accent">
        Velmo
      </AppText>
      <AppText variant="title" role="heading">{`День ${dayNumber}`}</AppText>
      {!!ymd && <AppText tone="soft">{ymd}</AppText>}
      {profile && (
        <AppText variant="small" tone="muted">
          {`Цель: ${getGoalStr(profile) || '—'} • Уровень: ${getExperienceStr(profile) || '—'}`}
        </AppText>
      )}
      <RirHelpRow intensity={workoutIntensityRu(intensity)} help={readText(intensity_help)} />
    </Card>
  );
}

/**
 * The first match wins, so the order counts. "Moderate, RIR 2" becomes "Средняя нагрузка".
 * "medium" must be the whole text, so "medium-hard" passes that line by and becomes "Тяжёлый
 * день".
 */
const INTENSITIES: [RegExp, string][] = [
  [/easy/i, 'Лёгкий день'],
  [/^medium$|moderate/i, 'Средняя нагрузка'],
  [/hard/i, 'Тяжёлый день'],
  [/recovery/i, 'Восстановление'],
  [/rest/i, 'Отдых'],
];

/**
 * A wording that matches no pattern is shown as it came.
 */
function workoutIntensityRu(intensity: unknown): string {
  const text = readText(intensity);
  return INTENSITIES.find(([wording]) => wording.test(text))?.[1] ?? text;
}
