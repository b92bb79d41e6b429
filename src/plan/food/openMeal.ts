import { router } from 'expo-router';
import { createHandOff } from '@/lib/autoPlan/handOff';
import { writeAutoPlanSnapshotBestEffort } from '@/lib/autoPlan/snapshotCache';
import { clock } from '@/lib/clock';
import { planDayMeals, planDayYmd } from '@/lib/plan/planDay';
import type { RationBuilderRouteParams } from '@/lib/plan/planRouteParams';
import type { JsonRecord } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import { mealSlotForMeal } from '../mealOrder';
import type { DayFoodWindowOptions } from './foodWindow';
import { handedMealOf } from './handedMeal';

export function openAutoPlan(day: JsonRecord, options: DayFoodWindowOptions) {
  if (options.familyNutritionPending) return;
  const isFamily = options.requireFamilyMealSnapshot;
  const meal = handedMealOf(day, options);

  if (meal) {
    const { key, snapshot, params } = createHandOff(isFamily ? 'family' : 'personal', meal, clock.now());
    // The route carries every field, so the editor waits for no disk.
    void writeAutoPlanSnapshotBestEffort(key, snapshot);
    router.push({ pathname: '/plan/auto-plan', params });
  } else if (isFamily) {
    alerts.show(
      'Семейный рацион ещё подтягивается',
      'Я не буду подставлять личный шаблон вместо семейного приёма. Подожди пару секунд или обнови экран.',
    );
  } else {
    alerts.show('AI план', 'Не удалось открыть AI планер: в приёме пока нет продуктов.');
  }
}

export function openRationBuilder(day: JsonRecord) {
  const params: RationBuilderRouteParams = {
    ymd: planDayYmd(day),
    open_slot: mealSlotForMeal(planDayMeals(day)[0], 0),
  };
  router.push({ pathname: '/plan/ration-builder', params });
}
