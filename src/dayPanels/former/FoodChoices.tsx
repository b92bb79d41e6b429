/*
 * Shows foods as a radio group with their figures for 100 g and reports the pressed one through
 * `onPress`. The choice is the caller's, and an empty list draws nothing at all.
 */
import { ScrollView, StyleSheet } from 'react-native';
import { formatNumber } from '@/lib/numbers';
import { ChoiceRow } from '@/ui/ChoiceRow';
import { lines, radius, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { FoodChoice } from './foodChoice';

interface FoodChoicesProps {
  label: string;
  foods: readonly FoodChoice[];
  chosen: FoodChoice | null;
  disabled: boolean;
  onPress: (food: FoodChoice) => void;
}

/** Scrolls by itself, so that what follows a choice stays in reach. */
export function FoodChoices({ label, foods, chosen, disabled, onPress }: FoodChoicesProps) {
  const largeText = useLargeText();
  if (foods.length === 0) return null;
  // With "handled", a tap on a row counts while the keyboard is up instead of just closing it.
  // `nestedScrollEnabled` lets the list scroll inside a scrolling page on Android.
  return (
    <ScrollView
      role="radiogroup"
      aria-label={label}
      nestedScrollEnabled
      keyboardShouldPersistTaps="handled"
      style={[styles.list, largeText && styles.tall]}
      contentContainerStyle={styles.rows}
    >
      {foods.map((food) => (
        <ChoiceRow
          key={`${food.source}:${food.id}:${food.name}`}
          name={food.name}
          figures={figuresOf(food)}
          icon="silverware-fork-knife"
          isChosen={food.id === chosen?.id}
          disabled={disabled}
          onPress={() => onPress(food)}
        />
      ))}
    </ScrollView>
  );
}

/**
 * The order of the array matters: energy is split off first, and the rest are read by position.
 * Values of 350, 10, 3 and 70 give "100 г: 350 ккал • Б 10г • Ж 3г • У 70г".
 */
function figuresOf({ per100: { kcal, protein, fat, carbs } }: FoodChoice): string {
  const [energy, ...grams] = [kcal, protein, fat, carbs].map((value) => formatNumber(value));
  return `100 г: ${energy} ккал • Б ${grams[0]}г • Ж ${grams[1]}г • У ${grams[2]}г`;
}

const styles = StyleSheet.create({
  // Ends in the middle of a row, which shows that there are more.
  list: { maxHeight: 260, borderWidth: 1, borderColor: lines.soft, borderRadius: radius.control },
  tall: { maxHeight: 400 },
  rows: { paddingHorizontal: space.sm },
});
