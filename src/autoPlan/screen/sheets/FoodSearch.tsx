/*
 * Provides the two halves of the food search: the input fields, and the outcome with results,
 * progress, errors or a prompt. Both read the same sheet state and report back through the
 * editor's actions, so neither keeps anything itself. The grams typed in the fields flow into each
 * row, where a draft item is built to show what that food would add at that amount.
 */
import { memo } from 'react';
import { Keyboard } from 'react-native';
import { fmt } from '@/lib/autoPlan/figures';
import type { NutritionFood } from '@/lib/nutrition/libraryFood';
import { readText } from '@/lib/read';
import { ChoiceRow } from '@/ui/ChoiceRow';
import { FoodSearchFields } from '@/ui/FoodSearchFields';
import { FoodSearchList } from '@/ui/FoodSearchList';
import { FoodSearchPrompt } from '@/ui/FoodSearchPrompt';
import { useLargeText } from '@/ui/useLargeText';
import { searchResultDraft } from '../../draft/newItems';
import { MIN_QUERY_LENGTH } from '../../editing/addSheet';
import type { AddSheet, EditorActions } from '../../state/editorState';
import { macroLine, rawEquivalentHint } from '../itemTexts';

interface SearchProps {
  sheet: AddSheet;
  actions: EditorActions;
}

export function SearchFields({ sheet, actions }: SearchProps) {
  // With large text the unit would leave the label too little room, and the label says the same.
  const unit = useLargeText() ? '' : 'г';
  // An empty amount also drops the unit, because the placeholder already shows the same letter.
  return (
    <FoodSearchFields
      searchText={sheet.query}
      onChangeSearch={actions.setSearchQuery}
      amount={{
        label: 'Граммы',
        placeholder: 'г',
        unit: sheet.gramsText && unit,
        value: sheet.gramsText,
        onChangeText: actions.setSearchGrams,
        // Submitting from the keyboard adds the product only once a food is chosen; before that it
        // does nothing.
        onSubmitEditing: () => sheet.chosenFood && actions.applyAddProduct(),
      }}
    />
  );
}

/** The plain results, then the groups. A food that is in both stands only in its first place. */
function foundLines({ results, groups }: AddSheet) {
  // Foods and headings share one list: a string is a group's title, an object is a food.
  const lines: (NutritionFood | string)[] = [...results];
  // Grows with each group, so a food is also held back from later groups. With results 1 and 2,
  // group A of 2 and 3, and group B of 3, the lines are 1, 2, "A", 3.
  const listedIds = new Set(results.map(({ id }) => id));
  for (const { title, variants } of groups) {
    const others = variants.filter(({ id }) => !listedIds.has(id));
    others.forEach(({ id }) => listedIds.add(id));
    // The title goes in only together with foods, so a group whose foods are all listed above
    // leaves no bare heading.
    if (others.length > 0) lines.push(readText(title), ...others);
  }
  return lines;
}

export function SearchOutcome({ sheet, actions }: SearchProps) {
  // The query is trimmed before its length is compared, so spaces alone still bring the invitation
  // to type and not the "nothing found" text.
  const { chosenFood, query } = sheet;
  return (
    <FoodSearchList
      isSearching={sheet.searching}
      searchingText="Ищу продукты"
      errorText={sheet.errorText}
      lines={foundLines(sheet)}
      renderFood={(food) => (
        <FoundFood
          food={food}
          gramsText={sheet.gramsText}
          isChosen={chosenFood !== null && food.id === chosenFood.id}
          onSelect={actions.selectSearchFood}
        />
      )}
      empty={
        <FoodSearchPrompt
          text={
            query.trim().length < MIN_QUERY_LENGTH
              ? 'Начните вводить название продукта.'
              : 'Ничего не найдено. Можно ввести своё.'
          }
          onTypeValues={() => actions.setAddMode('manual')}
        />
      }
    />
  );
}

interface FoundFoodProps {
  gramsText: string;
  /**
   * Takes the food as an argument so that one function can serve all rows; a new closure for each
   * row would defeat the memo below.
   */
  onSelect: (food: NutritionFood) => void;
  food: NutritionFood;
  isChosen: boolean;
}

/**
 * With memo, a row whose props are unchanged is not drawn again when the choice moves elsewhere. A
 * change of the grams does redraw the rows, since their figures depend on it.
 */
const FoundFood = memo(function FoundFood({ food, gramsText, isChosen, onSelect }: FoundFoodProps) {
  // Built for display only; choosing the row hands over the food itself, not this draft.
  const draft = searchResultDraft(food, gramsText);
  // The raw weight is worked out from the draft's grams, not from the typed text, so both lines
  // speak of the same portion. An empty hint is filtered out and leaves no blank line.
  const figures = [`${fmt(draft.grams)} г · +${macroLine(draft)}`, rawEquivalentHint(food, draft.grams)];
  return (
    <ChoiceRow
      name={draft.name}
      figures={figures.filter(Boolean).join('\n')}
      icon="plus"
      isChosen={isChosen}
      // Most of the list is under the keyboard: the first tap is for seeing it.
      onPress={() => (Keyboard.isVisible() ? Keyboard.dismiss() : onSelect(food))}
    />
  );
});
