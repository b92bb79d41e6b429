/*
 * Shows the strength goal set-up as one of three views: loading, a form, or a request to sign in.
 * The set-up store decides which view is current and holds what is typed; the components read its
 * state and pass each press and edit back to it. Saving and the move to the next screen happen in
 * the store too, which gets the route opener when it is created.
 */
import { router } from 'expo-router';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { Keyboard } from 'react-native';
import { closeStrengthScreen } from '@/lib/strength/strengthEntry';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { EmptyState } from '@/ui/EmptyState';
import { IconButton } from '@/ui/IconButton';
import { Loading } from '@/ui/Loading';
import { Screen } from '@/ui/Screen';
import { Segmented } from '@/ui/Segmented';
import { useFieldChain } from '@/ui/useFieldChain';
import { ExerciseChips } from '../goal/ExerciseChips';
import { GOAL_FIELDS, LevelFields } from '../goal/LevelFields';
import { openStrengthRoute } from '../openStrengthRoute';
import { createSetup, type Setup, type SetupState } from './createSetup';

/**
 * Plain strings are enough here, because the handler turns the value into a boolean by comparing
 * it with 'known'.
 */
const WAYS = [
  { value: 'known', label: 'Знаю свой уровень' },
  { value: 'check', label: 'Проверить уровень' },
];

/**
 * The literal types are needed: the chosen value goes straight to chooseCheckDay, which takes
 * 'today' or 'tomorrow' and would reject a plain string.
 */
const CHECK_DAYS = [
  { value: 'today', label: 'Сегодня' },
  { value: 'tomorrow', label: 'Завтра' },
] as const;

export function StrengthSetupScreen({ fallback }: { fallback: '/plan' | '/profile' }) {
  // The initializer function makes one store per mount. Creating it in the render body would lose
  // the typed form at the next render.
  const [setup] = useState(() => createSetup(openStrengthRoute));
  const state = useSyncExternalStore(setup.subscribe, setup.get);
  const { view, saving } = state;
  // Closing cancels the current run, so a save that finishes after the screen has gone doesn't
  // navigate, and a late goal doesn't refill the form.
  useEffect(() => {
    void setup.load();
    return setup.close;
  }, [setup]);

  // The save button exists in the form view alone, so nothing can be submitted while the goal is
  // loading or the member is signed out.
  return (
    <Screen
      wide
      title="Силовая цель"
      subtitle="Настрой один ориентир. План подстроит нагрузку после проверки."
      action={
        <IconButton icon="close" label="Закрыть" onPress={() => closeStrengthScreen(router, fallback)} />
      }
      footer={
        view === 'form' && (
          <Button
            icon="check"
            label={saving ? 'Сохраняю...' : 'Сохранить цель'}
            busy={saving}
            onPress={setup.save}
          />
        )
      }
    >
      {view === 'loading' && <Loading text="Открываю…" />}
      {view === 'form' && <SetupForm setup={setup} state={state} />}
      {view === 'signedOut' && (
        <EmptyState
          icon="account-lock-outline"
          title="Сначала войди в аккаунт"
          text="Силовая цель хранится в профиле и должна быть привязана к аккаунту."
        >
          <Button label="Открыть профиль" onPress={() => openStrengthRoute('/profile')} />
        </EmptyState>
      )}
    </Screen>
  );
}

/**
 * Keeps no form values of its own, so a switch of view that unmounts it loses nothing typed.
 * Choosing "known" shows the current level fields and hides the check day; choosing "check" does
 * the reverse. Hidden values stay in the store and come back with their fields.
 */
function SetupForm({ setup, state: { form, isChosen, checkDay } }: { setup: Setup; state: SetupState }) {
  const field = useFieldChain(GOAL_FIELDS, Keyboard.dismiss);
  // Both groups of level fields share one form and one field chain, and differ in the level and
  // label given to them.
  const fields = { form, field, onChange: setup.edit };
  return (
    <>
      <Card title="Упражнение">
        <ExerciseChips selected={isChosen ? form.exerciseId : null} onPress={setup.chooseExercise} />
      </Card>
      <Card title="Текущий уровень">
        <Segmented
          label="Текущий уровень"
          options={WAYS}
          selected={form.knowsLevel ? 'known' : 'check'}
          onPress={(way) => setup.edit({ knowsLevel: way === 'known' })}
        />
        {form.knowsLevel && <LevelFields level="current" loadLabel="Вес сейчас, кг" {...fields} />}
        <AppText variant="small" tone="muted">
          {form.knowsLevel
            ? 'Силовая цель включится сразу, без отдельного проверочного дня.'
            : 'Стартовый уровень определим по нескольким рабочим подходам, а не по одному максимальному.'}
        </AppText>
      </Card>
      <Card title="Цель">
        <LevelFields level="goal" loadLabel="Целевой вес, кг" {...fields} />
      </Card>
      {!form.knowsLevel && (
        <Card title="Когда проверить уровень?">
          <AppText variant="small" tone="muted">
            Проверочный день определит стартовую нагрузку. По умолчанию он назначен на завтра.
          </AppText>
          <Segmented
            label="День проверки"
            options={CHECK_DAYS}
            selected={checkDay}
            onPress={setup.chooseCheckDay}
          />
        </Card>
      )}
    </>
  );
}
