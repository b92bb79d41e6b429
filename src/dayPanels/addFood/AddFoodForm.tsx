import { type RefObject, useEffect, useRef, useSyncExternalStore } from 'react';
import { type ScrollView, StyleSheet, View } from 'react-native';
import { formatNumber } from '@/lib/numbers';
import type { NutritionFood } from '@/lib/nutrition/libraryFood';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Checkbox } from '@/ui/Checkbox';
import { FigureLine } from '@/ui/FigureLine';
import { Icon } from '@/ui/Icon';
import { MacroFields } from '@/ui/MacroFields';
import { NumberField } from '@/ui/NumberField';
import { SearchField } from '@/ui/SearchField';
import { TextField } from '@/ui/TextField';
import { radius, space, surfaces } from '@/ui/theme';
import { useFieldChain } from '@/ui/useFieldChain';
import { useLargeText } from '@/ui/useLargeText';
import type { NamedMeal } from '../planTab';
import { MACRO_FIELDS, readAddFood, type TypedField } from './addFoodForm';
import type { AddFood } from './createAddFood';
import { FoundFoods } from './FoundFoods';
import { scrollToNutritionAddPanel } from './scrollToNutritionAddPanel';

const AMOUNT_LABELS = { grams: 'Граммы', ml: 'Объём', piece: 'Штуки' } as const;

/** What scrolls the cards. */
type PageRef = RefObject<ScrollView | null>;

/** The form as a part of the meal's card. Call once for a tab, or each drawing would start with a new form. */
export function bindAddFoodForm(addFood: AddFood, page?: PageRef) {
  return function BoundAddFoodForm({ meal }: { meal: NamedMeal }) {
    return <AddFoodForm addFood={addFood} page={page} mealTitle={meal.mealTitle} />;
  };
}

interface AddFoodFormProps {
  addFood: AddFood;
  page?: PageRef;
  mealTitle: string;
}

function AddFoodForm({ addFood, page, mealTitle }: AddFoodFormProps) {
  const formRef = useRef<View>(null);
  useEffect(() => {
    if (formRef.current && page?.current) return scrollToNutritionAddPanel(formRef.current, page.current);
  }, [page]);
  const { actions, subscribe } = addFood;
  const form = useSyncExternalStore(subscribe, addFood.form.get);
  const { nutritionPosting: isPosting } = useSyncExternalStore(subscribe, addFood.work.get);
  const largeText = useLargeText();
  const chain = useFieldChain<TypedField>(
    ['foodName', 'foodGrams', ...Object.values(MACRO_FIELDS)],
    actions.onSubmitNutritionItem,
  );
  const field = (name: TypedField) => ({
    ...chain(name),
    value: form[name],
    onChangeText: (text: string) => actions.onFieldChange(name, text),
  });
  const { preset, isOwnFood, foodPreview, foodRawEquivalentHint } = readAddFood(form);

  function pick(food: NutritionFood) {
    actions.onPickFoodForLog(food);
    chain.focus('foodGrams');
  }

  return (
    <View ref={formRef} style={styles.form}>
      <AppText variant="bodyStrong" role="heading" aria-level={3}>
        {`Добавить продукт · ${form.activeAddNutritionMealTitle || mealTitle}`}
      </AppText>
      <SearchField
        autoFocus
        label="Найти продукт"
        value={form.foodSearchQ}
        onChangeText={actions.onFoodSearchChange}
      />
      <FoundFoods form={form} disabled={isPosting} onPick={pick} />

      <View style={[styles.row, largeText && styles.stacked]}>
        <TextField
          label="Впиши свой продукт"
          labelInside
          {...field('foodName')}
          style={!largeText && styles.name}
        />
        <NumberField
          label={AMOUNT_LABELS[preset.mode]}
          labelInside
          placeholder={preset.label}
          {...field('foodGrams')}
          style={!largeText && styles.amount}
        />
      </View>
      <View>
        <AppText variant="small" tone="muted">
          {preset.hint}
        </AppText>
        {!!foodRawEquivalentHint && (
          <AppText variant="small" tone="success">
            {foodRawEquivalentHint}
          </AppText>
        )}
      </View>

      <AppText variant="small" tone="muted">
        КБЖУ на 100 г. Если выбрал продукт из базы, поля уже заполнены.
      </AppText>
      <MacroFields labelInside field={(macro) => field(MACRO_FIELDS[macro])} />
      {foodPreview && (
        <FigureLine variant="smallStrong" tone="accent">
          {`Итого: ${formatNumber(foodPreview.kcal)} ккал · Б ${formatNumber(foodPreview.protein)} · Ж ${formatNumber(foodPreview.fat)} · У ${formatNumber(foodPreview.carbs)}`}
        </FigureLine>
      )}

      {isOwnFood ? (
        <View style={styles.kept}>
          <Icon name="check" tone="success" />
          <AppText variant="small" tone="success" style={styles.keptText}>
            Уже в моих продуктах
          </AppText>
        </View>
      ) : (
        <Checkbox
          label="Сохранить в мои продукты"
          checked={form.saveFoodToLibrary}
          onChange={actions.onToggleSaveFoodToLibrary}
        />
      )}
      <ButtonRow>
        <Button
          variant="secondary"
          label="Отмена"
          disabled={isPosting}
          onPress={actions.onCancelNutritionAdd}
        />
        <Button
          label={isPosting ? 'Добавляю…' : 'Добавить'}
          busy={isPosting}
          onPress={actions.onSubmitNutritionItem}
        />
      </ButtonRow>
    </View>
  );
}

const styles = StyleSheet.create({
  form: { gap: space.md, padding: space.md, borderRadius: radius.control, backgroundColor: surfaces.control },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  stacked: { flexDirection: 'column', flexWrap: 'nowrap' },
  // Wide enough for their labels; a narrower card puts one under the other.
  name: { flexGrow: 2, flexBasis: 184 },
  amount: { flexGrow: 1, flexBasis: 76 },
  kept: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  keptText: { flexShrink: 1 },
});
