/*
 * Draws the search and amount fields and, below them, the foods found, with groups that open into
 * their variants. The text, the amount, the open group and the picked food all live in the
 * builder's form; this code keeps only a reference to the amount field, to move the focus there.
 * Hits are flattened into a single list of lines, and each food line works out its own portion
 * from the shared amount. Without hits the list counts as searching; with none found, a prompt
 * offers manual entry.
 */
import { useRef } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { isUserFoodLibraryFood, type NutritionFood } from '@/lib/nutrition/libraryFood';
import { per100Of } from '@/lib/nutrition/per100';
import type { FoodGroup } from '@/lib/nutrition/readyFoods';
import { plural } from '@/lib/plural';
import { readText } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { FigureLine } from '@/ui/FigureLine';
import { foodIconName } from '@/ui/FoodIcon';
import { FoodSearchFields } from '@/ui/FoodSearchFields';
import { FoodSearchList } from '@/ui/FoodSearchList';
import { FoodSearchPrompt } from '@/ui/FoodSearchPrompt';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { radius, selectedLook, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { type AddForm, type FormReading, MIN_QUERY_LENGTH } from '../builder/addForm';
import type { RationActions } from '../builder/createRationBuilder';
import type { FoodHits } from '../builder/rationState';
import { inputAmountLabel, typedGrams, unitPresetForName } from '../values/amounts';
import {
  isSupplyCatalogFood,
  macroForGrams,
  macroLine,
  normalizePer100,
  rawEquivalentText,
} from '../values/foodValues';

/**
 * More subtitles than this are left out of a group's row without a sign; opening the group shows
 * every variant.
 */
const NAMED_VARIANTS = 4;

/**
 * The two kinds are told apart by the presence of `group`, so a food line must never carry a field
 * of that name.
 */
type Line = { group: FoodGroup } | { food: NutritionFood; isVariant: boolean };

/**
 * Variants follow directly after their own group, and single foods come after all groups. Two
 * groups, the first open with three variants, and two foods give 1 + 3 + 1 + 2 = 7 lines. At most
 * one group id is open at a time.
 */
function linesOf({ groups, foods }: FoodHits, expandedGroup: string | null): Line[] {
  const variantsOf = ({ group_id, variants }: FoodGroup) =>
    readText(group_id) === expandedGroup ? variants.map((food) => ({ food, isVariant: true })) : [];
  return [
    ...groups.flatMap((group) => [{ group }, ...variantsOf(group)]),
    ...foods.map((food) => ({ food, isVariant: false })),
  ];
}

interface FoodSearchProps {
  form: AddForm;
  reading: FormReading;
  hits: FoodHits | null;
  actions: RationActions;
}

/** The focus goes from the search to the amount with the tap on a food, and the keyboard's "done" adds it. */
export function FoodSearch({ form, reading: { preset }, hits, actions }: FoodSearchProps) {
  // Lets `pick` focus the amount without the member having to tap that field.
  const amountField = useRef<TextInput>(null);
  // Follows the form's current preset, while each row below reads the same amount in its own unit.
  const isCounted = preset.mode === 'piece';

  // The pick is reported first, then the focus moves, so the amount typed next belongs to this
  // food. Picking doesn't save anything.
  function pick(food: NutritionFood) {
    actions.pickFood(food);
    amountField.current?.focus();
  }

  // A food counts as picked only if it is the very same object as in the form. A copy with equal
  // fields would lose its mark.
  const renderLine = (line: Line) =>
    'group' in line ? (
      <GroupRow
        group={line.group}
        isExpanded={readText(line.group.group_id) === form.expandedGroup}
        onPress={actions.toggleGroup}
      />
    ) : (
      <FoodRow {...line} amount={form.amount} isPicked={line.food === form.pickedFood} onPress={pick} />
    );

  return (
    <>
      <View style={styles.fields}>
        <FoodSearchFields
          searchText={form.searchText}
          onChangeSearch={actions.setSearchText}
          amount={{
            ref: amountField,
            label: isCounted ? 'Штуки' : 'Граммы',
            placeholder: preset.label,
            value: form.amount,
            onChangeText: (text) => actions.setField('amount', text),
            // With no food picked, the "done" key submits nothing.
            onSubmitEditing: () => form.pickedFood && actions.submitFood(),
          }}
        />
      </View>
      <FoodSearchList
        isSearching={!hits}
        searchingText="Ищу продукты"
        errorText=""
        lines={hits ? linesOf(hits, form.expandedGroup) : []}
        renderFood={renderLine}
        empty={
          <FoodSearchPrompt
            text={
              form.searchText.trim().length < MIN_QUERY_LENGTH
                ? 'Начни вводить название продукта.'
                : (hits?.failure ?? 'Ничего не найдено. Можно ввести своё.')
            }
            onTypeValues={() => actions.setAddMode('manual')}
          />
        }
      />
    </>
  );
}

function GroupRow({
  group,
  isExpanded,
  onPress,
}: {
  group: FoodGroup;
  isExpanded: boolean;
  onPress: (id: string) => void;
}) {
  const largeText = useLargeText();
  const title = readText(group.title);
  const count = group.variants.length;
  // Variants without a subtitle drop out here but still count in `count`.
  const subtitles = group.variants.map(({ subtitle }) => readText(subtitle)).filter(Boolean);
  // Six subtitles show as the first four joined by dots. If no variant has one, the row gives the
  // number instead, such as "3 варианта".
  const variants =
    subtitles.slice(0, NAMED_VARIANTS).join(' · ') ||
    `${count} ${plural(count, 'вариант', 'варианта', 'вариантов')}`;
  // With large text the food's icon is left out to give the title more width; the arrow stays, as
  // it shows whether the group is open.
  return (
    <Tappable
      aria-label={`${title}: ${variants}`}
      aria-expanded={isExpanded}
      onPress={() => onPress(readText(group.group_id))}
      style={styles.row}
    >
      {!largeText && <Icon name={foodIconName(title)} tone={isExpanded ? 'success' : 'muted'} />}
      <View style={styles.fill}>
        <AppText variant="bodyStrong">{title}</AppText>
        <AppText variant="meta" tone="muted">
          {variants}
        </AppText>
      </View>
      <Icon name={isExpanded ? 'chevron-up' : 'chevron-down'} tone="muted" />
    </Tappable>
  );
}

interface FoodRowProps {
  food: NutritionFood;
  isVariant: boolean;
  /**
   * The text as typed, not yet a number: it can be empty, and each row converts it for itself.
   */
  amount: string;
  isPicked: boolean;
  onPress: (food: NutritionFood) => void;
}

/** The amount is read in the row's own unit, so the row shows what picking it would add. */
function FoodRow({ food, isVariant, amount, isPicked, onPress }: FoodRowProps) {
  const largeText = useLargeText();
  const name = readText(food.name);
  const isSupply = isSupplyCatalogFood(food);
  // The member's own food takes precedence over the supply mark, so a row never carries both.
  // False when neither applies.
  const badge = isUserFoodLibraryFood(food) ? 'Мой' : isSupply && 'Снабжение';
  // The unit comes from the food's name and supply mark, so the same typed "2" can mean two pieces
  // in one row and two grams in the next.
  const preset = unitPresetForName(name, isSupply);
  const grams = typedGrams(amount, preset);
  // Built even when the grams are zero, but shown and spoken only above zero; otherwise the row
  // asks for an amount.
  const portion = `${inputAmountLabel(amount, preset, grams)} · +${macroLine(macroForGrams(normalizePer100(per100Of(food)), grams))}`;
  const prompt = 'Укажи количество, чтобы увидеть КБЖУ';
  const rawHint = rawEquivalentText(food, grams);
  // The spoken label skips whatever is missing, so no stray commas are read out. The prompt for an
  // amount isn't part of it.
  return (
    <Tappable
      role="radio"
      aria-label={[name, badge, grams > 0 && portion, rawHint].filter(Boolean).join(', ')}
      aria-checked={isPicked}
      onPress={() => onPress(food)}
      style={[styles.row, isVariant && !largeText && styles.variant, isPicked && selectedLook]}
    >
      <Icon name={isPicked ? 'check' : 'plus'} tone={isPicked ? 'success' : 'accent'} />
      <View style={styles.fill}>
        <AppText numberOfLines={2}>
          {name}
          {!!badge && <AppText variant="meta" tone="success">{`  ${badge}`}</AppText>}
        </AppText>
        {grams > 0 ? (
          <FigureLine variant="meta">{portion}</FigureLine>
        ) : (
          <AppText variant="meta" tone="muted">
            {prompt}
          </AppText>
        )}
        {!!rawHint && (
          <AppText variant="meta" tone="success">
            {rawHint}
          </AppText>
        )}
      </View>
    </Tappable>
  );
}

/**
 * Variants are set in from the left to show that they belong to the group above; `FoodRow` drops
 * this with large text, where the width is needed for the name.
 */
const styles = StyleSheet.create({
  fields: { paddingHorizontal: space.lg, paddingVertical: space.sm },
  fill: { flex: 1 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingHorizontal: space.sm,
    paddingVertical: 6,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: 'transparent',
  },
  variant: { marginLeft: space.lg },
});
