/*
 * Shows the sheet in which a food is searched for and then weighed. Its state lives in the
 * editor's store: typing runs searchIngredientFood, and a tap on a hit runs
 * selectFoodForIngredient, which moves step from 'search' to 'weigh', so the same sheet then asks
 * for grams. Closing it runs stopPicking, which hides the sheet but leaves the active row and the
 * step in the store.
 */
import { StyleSheet, View } from 'react-native';
import { formatNumber } from '@/lib/numbers';
import { normalizeNutritionPer100 } from '@/lib/nutrition/per100';
import { type JsonRecord, readText } from '@/lib/read';
import { Button } from '@/ui/Button';
import { FoodSearchList } from '@/ui/FoodSearchList';
import { ListRow } from '@/ui/ListRow';
import { Notice } from '@/ui/Notice';
import { NumberField } from '@/ui/NumberField';
import { SearchField } from '@/ui/SearchField';
import { Sheet } from '@/ui/Sheet';
import { space } from '@/ui/theme';
import { useStore } from '../useStore';
import { type RecipeEditor, SHORTEST_QUERY } from './createRecipeEditor';
import { ChosenFood } from './IngredientRow';

/**
 * Given to the list as its notice for no hits. The title about nothing being found joins it once
 * the trimmed name has SHORTEST_QUERY characters, so a single letter doesn't read as a failed
 * search.
 */
const WHY_THE_BASE =
  'Выбирай продукт из базы. Тогда рецепт будет считать КБЖУ теми же данными, что дневной план и “Собери рацион”.';

function aboutFood({ subtitle, per100 }: JsonRecord) {
  // With a normalized kcal of 350 this reads "350 ккал на 100 г". If there is no subtitle, the
  // filter below drops it together with its separator.
  const energy = `${formatNumber(normalizeNutritionPer100(per100).kcal, 0)} ккал на 100 г`;
  return [readText(subtitle), energy].filter(Boolean).join(' · ');
}

/** Finds a row's food, then asks for its weight. */
export function IngredientSheet({ editor }: { editor: RecipeEditor }) {
  const { draft, activeKey, step, isPicking, isSearching, searchError, hits } = useStore(editor);
  // The row is looked up by key each time, as rows may be added or removed around it. If no row
  // has that key, the index is -1, row is undefined and nothing is drawn.
  const index = draft.rows.findIndex(({ key }) => key === activeKey);
  const row = draft.rows[index];
  if (!row) return null;
  const isWeighing = step === 'weigh';

  // The sheet stays in the tree while isPicking is false and is told so through open.
  return (
    <Sheet
      open={isPicking}
      tall={!isWeighing}
      scroll={isWeighing}
      title={`Ингредиент ${index + 1}`}
      onClose={editor.stopPicking}
      footer={isWeighing && <Button label="Готово" onPress={editor.stopPicking} />}
    >
      {isWeighing ? (
        <>
          <ChosenFood row={row} editor={editor} />
          <NumberField
            label="Вес, г"
            labelInside
            autoFocus
            enterKeyHint="done"
            value={row.grams}
            onChangeText={(grams) => editor.changeRow(row.key, { grams })}
            onSubmitEditing={editor.stopPicking}
          />
        </>
      ) : (
        <>
          <View style={styles.search}>
            <SearchField
              label="Найти продукт"
              autoFocus
              selectTextOnFocus
              value={row.name}
              onChangeText={editor.searchIngredientFood}
            />
          </View>
          <FoodSearchList
            // The last hits stay while the next letter is looked up.
            isSearching={isSearching && hits.length === 0}
            searchingText="Ищу продукты..."
            errorText={searchError}
            lines={hits}
            renderFood={(food) => (
              <ListRow
                title={readText(food.name)}
                subtitle={aboutFood(food)}
                onPress={() => editor.selectFoodForIngredient(food)}
              />
            )}
            empty={
              <Notice
                title={row.name.trim().length < SHORTEST_QUERY ? undefined : 'Ничего не найдено'}
                text={WHY_THE_BASE}
              />
            }
          />
        </>
      )}
    </Sheet>
  );
}

const styles = StyleSheet.create({ search: { paddingHorizontal: space.lg, paddingTop: space.sm } });
