import { StyleSheet, View } from 'react-native';
import { radius, space, surfaces } from '@/ui/theme';
import { ReplacementPicker } from '../day/ReplacementPicker';
import type { FoodReplacementTarget } from './formerDayState';
import type { DayProps } from './NutritionCard';

interface ReplacementPanelProps extends DayProps {
  target: FoodReplacementTarget;
}

/** Stands under the food that is to be replaced. */
export function ReplacementPanel({ target, state, actions }: ReplacementPanelProps) {
  return (
    <View style={styles.panel}>
      <ReplacementPicker
        {...state}
        {...actions}
        oldFoodName={target.oldFoodName}
        onSubmitReplacement={actions.submitFoodReplacement}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { padding: space.md, borderRadius: radius.control, backgroundColor: surfaces.control },
});
