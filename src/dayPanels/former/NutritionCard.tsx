import { Fragment } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatNumber } from '@/lib/numbers';
import { numFood } from '@/lib/nutrition/macros';
import { type JsonRecord, readText } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { Divider } from '@/ui/Divider';
import { FigureLine } from '@/ui/FigureLine';
import { Notice } from '@/ui/Notice';
import { space } from '@/ui/theme';
import type { FormerDayActions } from './createFormerDay';
import { FoldingCard } from './FoldingCard';
import type { FormerDayState } from './formerDayState';
import { ManualFoods } from './ManualFoods';
import { renderMealItem } from './renderMealItem';

export interface DayProps {
  state: FormerDayState;
  actions: FormerDayActions;
}

export function NutritionCard({ state, actions }: DayProps) {
  return (
    <FoldingCard title="Питание" isOpen={state.isNutritionOpen} onToggle={actions.toggleNutrition}>
      {state.meals.length === 0 && <AppText tone="muted">API пока не отдал meals[] для этого дня.</AppText>}
      {state.meals.map((shown) => (
        <Fragment key={shown.mealIndex}>
          {shown.mealIndex > 0 && <Divider />}
          <View style={styles.meal}>
            <View>
              <AppText variant="bodyStrong" role="heading" aria-level={3}>
                {shown.title}
              </AppText>
              {numFood(shown.meal.kcal) !== 0 && <FigureLine>{statedFigures(shown.meal)}</FigureLine>}
            </View>
            {shown.items.map((it, ii) => renderMealItem({ it, ii, ...shown, state, actions }))}
            {shown.items.length === 0 && <AppText tone="muted">Пока без состава (items[] пустой)</AppText>}
            <ManualFoods shown={shown} state={state} actions={actions} />
            {!!readText(shown.meal.note) && (
              <AppText variant="small" tone="muted">
                {readText(shown.meal.note)}
              </AppText>
            )}
          </View>
        </Fragment>
      ))}
      {state.meals.length > 0 && state.dayLogLoading && (
        <Notice kind="busy" text="Загружаю добавленные продукты…" />
      )}
      {state.meals.length > 0 && !!state.listError && <Notice kind="error" text={state.listError} />}
    </FoldingCard>
  );
}

/** "650 ккал • Б 40г": as the service states them, without those that are 0. */
function statedFigures({ kcal, p, f, c }: JsonRecord): string {
  const macros = [
    ['Б', numFood(p)],
    ['Ж', numFood(f)],
    ['У', numFood(c)],
  ] as const;
  const named = macros
    .filter(([, grams]) => grams !== 0)
    .map(([name, grams]) => `${name} ${formatNumber(grams)}г`);
  return [`${formatNumber(numFood(kcal))} ккал`, ...named].join(' • ');
}

const styles = StyleSheet.create({ meal: { gap: space.md } });
