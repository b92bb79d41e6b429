/*
 * Lists the foods a member has added to one meal and lets them add another. The log, the form and
 * the search results all sit in the page's state, and this code only passes presses and typed text
 * to the actions. One `openSlot` serves the whole page, so the form stands under the meal whose
 * slot it names while other meals show the button. The form's total is worked out anew on each
 * render from the typed values.
 */
import { StyleSheet, View } from 'react-native';
import { formatNumber } from '@/lib/numbers';
import { macrosBy, numFood } from '@/lib/nutrition/macros';
import { type JsonRecord, readText } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { FigureLine } from '@/ui/FigureLine';
import { FoodFields } from '@/ui/FoodFields';
import { IconButton } from '@/ui/IconButton';
import { Notice } from '@/ui/Notice';
import { SearchField } from '@/ui/SearchField';
import { radius, space, surfaces } from '@/ui/theme';
import { useFieldChain } from '@/ui/useFieldChain';
import { FoodChoices } from '../day/FoodChoices';
import { dayItemMacros, macroLine } from './foodChoice';
import type { ShownMeal, TypedField } from './formerDayState';
import { manualItemsForMeal, readForm } from './createManualFoods';
import type { DayProps } from './NutritionCard';

interface ManualFoodsProps extends DayProps {
  shown: ShownMeal;
}

/** What the member has added to the meal, and the way to add more. */
export function ManualFoods({ shown, state, actions }: ManualFoodsProps) {
  // Picks this meal's entries out of the day's log by slot. With none, the box is left out
  // altogether.
  const items = manualItemsForMeal(state.dayLog, shown.slot);
  return (
    <>
      {items.length > 0 && (
        <View style={styles.box}>
          <AppText variant="smallStrong" tone="accentSoft">
            Добавлено вручную
          </AppText>
          {items.map((item, position) => (
            <AddedFood
              key={readText(item.id) || position}
              item={item}
              busy={state.busy}
              onRemove={() => actions.removeNutritionItem(item)}
            />
          ))}
        </View>
      )}
      {state.openSlot === shown.slot ? (
        <AddFoodForm shown={shown} state={state} actions={actions} />
      ) : (
        <Button
          variant="quiet"
          compact
          label="+ Добавить продукт"
          disabled={state.busy}
          style={styles.add}
          onPress={() => actions.openAddNutritionForMeal(shown)}
        />
      )}
    </>
  );
}

/**
 * The no-break space keeps the weight and its unit on one line. The texts take the free width, so
 * a long name wraps rather than pushing the delete button off the row.
 */
function AddedFood({ item, busy, onRemove }: { item: JsonRecord; busy: boolean; onRemove: () => void }) {
  const name = readText(item.name);
  return (
    <View style={styles.added}>
      <View style={styles.texts}>
        <AppText>{`• ${name} — ${formatNumber(numFood(item.grams))}\u00a0г`}</AppText>
        <FigureLine style={styles.detail}>{macroLine(dayItemMacros(item))}</FigureLine>
      </View>
      <IconButton
        icon="trash-can-outline"
        tone="muted"
        label={`Удалить: ${name}`}
        disabled={busy}
        onPress={onRemove}
      />
    </View>
  );
}

function AddFoodForm({ shown, state, actions }: ManualFoodsProps) {
  const { form, busy, searching, searchResults } = state;
  // The names are listed in the order in which the fields are filled in, and submitting is handed
  // over along with them. A field added to the form needs its place in this list.
  const chain = useFieldChain(
    ['name', 'grams', 'kcal', 'protein', 'fat', 'carbs'],
    actions.submitNutritionItem,
  );
  // The form holds raw text; `readForm` gives the numbers that the total below works with.
  const { grams, per100 } = readForm(form);
  // Builds the shared props of one field by its name. The name and the weight call it directly,
  // while `FoodFields` gets the function itself for the macros. The value and the handler come
  // after the spread, so they win over props of the same name from the chain.
  const field = (name: TypedField) => ({
    ...chain(name),
    value: form[name],
    onChangeText: (text: string) => actions.setField(name, text),
  });
  // The total appears once the weight reads as more than 0. Each figure is scaled and rounded by
  // itself: 350 kcal per 100 g at 60 g gives 210, and 10 g of protein at 45 g gives 4.5, shown as
  // 5.
  return (
    <View style={styles.box}>
      <AppText variant="bodyStrong">{`Добавить продукт · ${state.formTitle || shown.title}`}</AppText>
      <SearchField label="Найти продукт" value={form.searchText} onChangeText={actions.setSearchText} />
      {searching && <Notice kind="busy" text="Ищу…" />}
      <FoodChoices
        label="Найденные продукты"
        foods={searchResults}
        chosen={form.pickedFood}
        disabled={busy}
        onPress={actions.pickFoodForLog}
      />
      <FoodFields
        name={{ label: 'Название', placeholder: 'Впиши свой продукт', ...field('name') }}
        amount={{ label: 'Вес', placeholder: 'г', ...field('grams') }}
        hint="КБЖУ указываются на 100 г. Если выбрал продукт из базы, поля уже заполнены."
        macro={field}
      />
      {grams > 0 && (
        <FigureLine tone="soft">
          {`Итого: ${macroLine(macrosBy((name) => Math.round((per100[name] * grams) / 100)))}`}
        </FigureLine>
      )}
      <ButtonRow>
        <Button variant="secondary" label="Отмена" disabled={busy} onPress={actions.closeForm} />
        <Button
          label={busy ? 'Добавляю…' : 'Добавить'}
          busy={busy}
          onPress={() => void actions.submitNutritionItem()}
        />
      </ButtonRow>
    </View>
  );
}

/**
 * `texts` needs its flex to take the width that the delete button leaves, and the detail's padding
 * sets the figures in under the name.
 */
const styles = StyleSheet.create({
  box: {
    gap: space.md,
    padding: space.md,
    borderRadius: radius.control,
    backgroundColor: surfaces.control,
  },
  // Its words begin where the meal's do.
  add: { marginLeft: -space.lg },
  added: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  texts: { flex: 1 },
  detail: { paddingLeft: space.md },
});
