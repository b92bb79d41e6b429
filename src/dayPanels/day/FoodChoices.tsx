/*
 * Offers foods as a list of radio options with a bounded height, and turns a food's figures into a
 * line of text. The choice is held by the caller: a press hands the food back, and the mark moves
 * once a new `chosen` comes in. For the text, `figuresOf` picks a weight and the macros that go
 * with it, and `figureText` formats whatever pair it is given.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { formatNumber } from '@/lib/numbers';
import type { Macros } from '@/lib/nutrition/per100';
import { AppText } from '@/ui/AppText';
import { FigureLine } from '@/ui/FigureLine';
import { Tappable } from '@/ui/Tappable';
import { useTextScale } from '@/ui/textScale';
import { lines, radius, selectedLook, space } from '@/ui/theme';

/** Ends amid a row, so that the list is seen to go on. */
const LIST_HEIGHT = 264;

export interface OfferedFood {
  id: string;
  name: string;
  per100: Macros | null;
  /** The portion that would stand in for the food replaced, where the service has worked it out. */
  suggestedGrams?: number;
  /**
   * Taken as the figures of the whole suggested portion: nothing here scales them.
   */
  suggestedMacros?: Macros;
}

interface FoodChoicesProps<Food> {
  label: string;
  foods: readonly Food[];
  chosen: Food | null;
  disabled: boolean;
  onPress: (food: Food) => void;
}

/** Scrolls by itself, so that what follows a choice stays in reach. */
export function FoodChoices<Food extends OfferedFood>({
  label,
  foods,
  chosen,
  disabled,
  onPress,
}: FoodChoicesProps<Food>) {
  // Grows with the text, but by half at most: a scale of 1.2 gives 316.8, while a scale of 2 is
  // held at 1.5 and gives 396. The hook has to run before the early return below, or the order of
  // hooks would change when the list turns empty.
  const maxHeight = LIST_HEIGHT * Math.min(useTextScale(), 1.5);
  if (foods.length === 0) return null;
  return (
    <ScrollView nestedScrollEnabled keyboardShouldPersistTaps="handled" style={[styles.list, { maxHeight }]}>
      <View role="radiogroup" aria-label={label}>
        {foods.map((food, place) => {
          // Compared by id and not by reference, so a `chosen` that came with an earlier result
          // still marks its row.
          const isChosen = food.id === chosen?.id;
          return (
            <Tappable
              key={place}
              role="radio"
              aria-checked={isChosen}
              disabled={disabled}
              onPress={() => onPress(food)}
              style={[styles.food, isChosen && selectedLook]}
            >
              <AppText variant="smallStrong" tone={isChosen ? 'accent' : 'text'}>
                {food.name}
              </AppText>
              <FigureLine variant="meta">{figuresOf(food)}</FigureLine>
            </Tappable>
          );
        })}
      </View>
    </ScrollView>
  );
}

function figuresOf({ suggestedGrams = 0, suggestedMacros, per100 }: OfferedFood): string {
  const isSuggested = suggestedGrams > 0;
  // Weight and macros are switched together: 150 suggested grams go with `suggestedMacros`, while
  // a suggestion that is absent or 0 gives 100 g with `per100`. Macros missing for the case in
  // hand become zeros.
  const macros = (isSuggested ? suggestedMacros : per100) ?? { kcal: 0, protein: 0, fat: 0, carbs: 0 };
  return figureText(isSuggested ? suggestedGrams : 100, macros);
}

export function figureText(grams: number, { kcal, protein, fat, carbs }: Macros): string {
  // The array must keep the order of the names on the left. The rest, `macros`, then holds
  // protein, fat and carbs at 0, 1 and 2.
  const [amount, energy, ...macros] = [grams, kcal, protein, fat, carbs].map((value) => formatNumber(value));
  return `${amount} г: ${energy} ккал • Б ${macros[0]}г • Ж ${macros[1]}г • У ${macros[2]}г`;
}

const styles = StyleSheet.create({
  list: { borderRadius: radius.control, borderWidth: 1, borderColor: lines.control },
  food: {
    gap: space.xxs,
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: 'transparent',
  },
});
