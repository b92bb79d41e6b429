import { StyleSheet, View } from 'react-native';
import { Button } from '@/ui/Button';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { RationActions } from '../builder/createRationBuilder';
import type { RationMeal, RationState } from '../builder/rationState';
import { FailureNotice } from './FailureNotice';

/** The screen's footer. A failure is told here, where it is in sight and moves nothing. */
export function MealActions({ state, actions }: { state: RationState; actions: RationActions }) {
  const { meal, busy, error } = state;
  const largeText = useLargeText();
  const isStale = error?.of === 'load' && state.dayLog !== null;
  return (
    <>
      {isStale && <RefreshFailureLine text={error.title || error.text} onRetry={actions.load} />}
      {error && !isStale && !state.isAdding && (
        <FailureNotice failure={error} isCoached={!!state.coached} onReload={actions.load} />
      )}
      <View style={styles.row}>
        {!largeText && (
          <ConfirmButton
            meal={meal}
            busy={busy}
            isConfirming={state.confirmingSlot === meal.slot}
            onPress={actions.confirmRationMeal}
          />
        )}
        <Button
          label="Добавить продукт"
          disabled={busy}
          onPress={() => actions.openAdd(meal.slot)}
          style={styles.add}
        />
      </View>
    </>
  );
}

interface ConfirmButtonProps {
  meal: RationMeal;
  busy: boolean;
  isConfirming: boolean;
  onPress: () => void;
}

export function ConfirmButton({ meal, busy, isConfirming, onPress }: ConfirmButtonProps) {
  if (meal.isConfirmed)
    return (
      <Button
        disabled
        variant="success"
        icon="check"
        label="Съедено"
        style={[styles.confirm, styles.eaten]}
      />
    );
  return (
    <Button
      variant="secondary"
      label={isConfirming ? '...' : 'Подтвердить'}
      aria-label="Подтвердить"
      busy={isConfirming}
      disabled={busy || meal.items.length === 0}
      onPress={onPress}
      style={styles.confirm}
    />
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: space.sm },
  // Not dimmed for the moment that a changed amount takes to save: it would blink at every tap.
  add: { flex: 1, paddingHorizontal: space.sm, opacity: 1 },
  confirm: { minWidth: '42%', paddingHorizontal: space.sm },
  eaten: { opacity: 1 },
});
