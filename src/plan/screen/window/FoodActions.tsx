import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { useLargeText } from '@/ui/useLargeText';
import { useLatest } from '@/ui/useLatest';
import { foodWindowOf } from '../../food/foodWindow';
import { foodWindowOptionsOf } from '../../food/foodWindowOptions';
import { openAutoPlan, openRationBuilder } from '../../food/openMeal';
import type { DayRow, PlanTabState } from '../../state/planTabState';
import { dayCellsOf } from '../week/dayCells';

/** Null unless the food of a day that can be changed is open. */
export function openFoodOf(state: PlanTabState) {
  const day = dayCellsOf(state).find((cell) => cell.isExpanded)?.row;
  if (!day || state.openDay?.mode === 'training') return null;
  const options = foodWindowOptionsOf(state, day);
  const { actions } = foodWindowOf(day, options);
  return actions && { day, options, ...actions };
}

/** For the tab's footer. With large text the second button stays in the day's window: two would cover the meals. */
export function FoodActions(food: NonNullable<ReturnType<typeof openFoodOf>>) {
  const { day, options, autoPlanLabel, isAutoPlanEnabled } = food;
  const largeText = useLargeText();
  // Unchanging, so that another day redraws the calories and not the buttons.
  const onAutoPlan = useLatest(() => openAutoPlan(day, options));
  return (
    <ButtonRow>
      <Button icon="brain" label={autoPlanLabel} disabled={!isAutoPlanEnabled} onPress={onAutoPlan} />
      {!largeText && <RationBuilderButton day={day} />}
    </ButtonRow>
  );
}

export function RationBuilderButton({ day }: { day: DayRow }) {
  const onPress = useLatest(() => openRationBuilder(day));
  return <Button variant="secondary" label="Собрать приём" onPress={onPress} />;
}
