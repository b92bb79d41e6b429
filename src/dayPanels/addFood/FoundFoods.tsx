import { ScrollView, StyleSheet, View } from 'react-native';
import { formatNumber } from '@/lib/numbers';
import { isUserFoodLibraryFood, type NutritionFood } from '@/lib/nutrition/libraryFood';
import { normalizeNutritionPer100 } from '@/lib/nutrition/per100';
import { type JsonRecord, readLenientNumber, readPath, readRecords, readText } from '@/lib/read';
import { foodVariantLabel } from '@/plan/food/foodNames';
import { AppText } from '@/ui/AppText';
import { FigureLine } from '@/ui/FigureLine';
import { Tappable } from '@/ui/Tappable';
import { useTextScale } from '@/ui/textScale';
import { lines, radius, selectedLook, space, surfaces } from '@/ui/theme';
import { figureText } from '../day/FoodChoices';
import type { AddFoodFields } from './addFoodForm';

const MAX_ROWS = 10;
/** Ends amid a row, so that the list is seen to go on. */
const LIST_HEIGHT = 252;

interface FoundFoodsProps {
  form: AddFoodFields;
  disabled: boolean;
  onPick: (food: NutritionFood) => void;
}

export function FoundFoods({ form, disabled, onPick }: FoundFoodsProps) {
  const { foodSearchResults: foods, foodSearchGroups: groups, selectedFood } = form;
  const maxHeight = LIST_HEIGHT * Math.min(useTextScale(), 1.5);
  if (foods.length + groups.length === 0) return null;
  return (
    <ScrollView
      aria-label="Найденные продукты"
      nestedScrollEnabled
      keyboardShouldPersistTaps="handled"
      style={[styles.list, { maxHeight }]}
      contentContainerStyle={styles.content}
    >
      {foods.slice(0, MAX_ROWS).map((food, place) => (
        <FoodRow key={place} food={food} disabled={disabled} onPick={onPick} />
      ))}
      {groups.map((group, place) => (
        <Group
          key={place}
          group={group}
          selectedId={readText(selectedFood?.id)}
          disabled={disabled}
          onPick={onPick}
        />
      ))}
    </ScrollView>
  );
}

type FoodProps = Omit<FoundFoodsProps, 'form'> & { food: NutritionFood };

function FoodRow({ food, disabled, onPick }: FoodProps) {
  return (
    <Tappable disabled={disabled} onPress={() => onPick(food)} style={styles.food}>
      <AppText>
        {readText(food.name)}
        {isUserFoodLibraryFood(food) && (
          <AppText variant="meta" tone="success">
            {'  Мой'}
          </AppText>
        )}
      </AppText>
      <FigureLine variant="meta">{figureText(100, normalizeNutritionPer100(food.per100))}</FigureLine>
    </Tappable>
  );
}

type GroupProps = Omit<FoodProps, 'food'> & { group: JsonRecord; selectedId: string };

function Group({ group, selectedId, ...props }: GroupProps) {
  const title = readText(group.title);
  return (
    <View style={styles.group}>
      <View style={styles.heading}>
        <AppText variant="smallStrong">{title}</AppText>
        <AppText variant="meta" tone="muted">
          способ
        </AppText>
      </View>
      <View role="radiogroup" aria-label={title} style={styles.variants}>
        {readRecords(group.variants).map((food, place) => (
          <Variant key={place} food={food} isSelected={readText(food.id) === selectedId} {...props} />
        ))}
      </View>
    </View>
  );
}

function Variant({ food, isSelected, disabled, onPick }: FoodProps & { isSelected: boolean }) {
  const rawGrams = readLenientNumber(readPath(food, 'raw_equivalent.raw_grams'));
  return (
    <Tappable
      role="radio"
      aria-checked={isSelected}
      disabled={disabled}
      onPress={() => onPick(food)}
      style={[styles.variant, isSelected && selectedLook]}
    >
      <AppText variant="smallStrong" tone={isSelected ? 'accent' : 'text'}>
        {foodVariantLabel(food)}
      </AppText>
      <AppText variant="meta" tone="muted">
        {`${formatNumber(normalizeNutritionPer100(food.per100).kcal)} ккал/100 г`}
      </AppText>
      {!!rawGrams && (
        <AppText variant="meta" tone="success">{`100 г ≈ ${Math.round(rawGrams)} г сырого`}</AppText>
      )}
    </Tappable>
  );
}

const styles = StyleSheet.create({
  list: { borderRadius: radius.control, borderWidth: 1, borderColor: lines.soft },
  content: { padding: space.xs },
  food: { paddingHorizontal: space.sm, paddingVertical: 6, borderRadius: radius.control },
  group: { gap: space.xs, paddingHorizontal: space.sm, paddingVertical: space.sm },
  heading: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: space.sm },
  variants: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  variant: {
    maxWidth: '100%',
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
});
