/*
 * Draws one ingredient of the recipe editor in one of two states. Without a food_id the row is a
 * button that opens the food search through editor.pickFor; with one it shows the chosen food, its
 * weight and, once unfolded, its name and macros per 100 g. Values come in through the row prop
 * and edits go back to the editor by row.key, so the unfolding is the only state kept here.
 * ChosenFood is shared with the sheet that asks for the weight.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { FigureLine } from '@/ui/FigureLine';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { MacroFields } from '@/ui/MacroFields';
import { NumberField } from '@/ui/NumberField';
import { Tappable } from '@/ui/Tappable';
import { TextField } from '@/ui/TextField';
import { lines, radius, space } from '@/ui/theme';
import { useFieldChain } from '@/ui/useFieldChain';
import { useLargeText } from '@/ui/useLargeText';
import { MACRO_NAMES } from '../macroTexts';
import type { RecipeEditor } from './createRecipeEditor';
import { type IngredientDraft, isFinished } from './recipeDraft';

const FIND_FOOD = 'Найти продукт: свинина, картошка, сельдерей...';

interface IngredientRowProps {
  row: IngredientDraft;
  /**
   * The place on screen, counted from 1, for labels only. Edits go by row.key, because the number
   * shifts when a row before it is added or removed.
   */
  number: number;
  /**
   * Turns off the remove button. The editor also refuses to remove its last row, so the list can't
   * be emptied from here.
   */
  isOnly: boolean;
  editor: RecipeEditor;
}

export function IngredientRow({ row, number, isOnly, editor }: IngredientRowProps) {
  // Belongs to the mounted row and not to its food: after a change of food the row comes back as
  // unfolded as it was.
  const [isUnfolded, setUnfolded] = useState(false);
  // The names must match those given to field(...) below and follow the order on screen. While the
  // row is folded only the weight is drawn, so the name and the macros stay out of the chain.
  const field = useFieldChain(isUnfolded ? ['grams', 'name', ...MACRO_NAMES] : ['grams'], () => {});
  const largeText = useLargeText();
  const title = `Ингредиент ${number}`;
  // Keeps the warning away from an untouched row. A row with just a name is begun, and as it has
  // no food_id it is told to pick a food; a row with a food that isFinished turns down is asked
  // for its weight.
  const isBegun = !!(row.name || row.grams || row.food_id);
  return (
    <View role="group" aria-label={title} style={styles.row}>
      <View style={[styles.line, styles.head]}>
        <AppText variant="eyebrow" tone="accentSoft" style={styles.words}>
          {title}
        </AppText>
        <IconButton
          icon="plus"
          label={`Добавить после ингредиента ${number}`}
          tone="accent"
          onPress={() => editor.addIngredient(row.key)}
        />
        <IconButton
          icon="trash-can-outline"
          label={`Удалить ингредиент ${number}`}
          tone="muted"
          disabled={isOnly}
          onPress={() => editor.removeIngredient(row.key)}
        />
      </View>
      {row.food_id ? (
        <>
          <ChosenFood row={row} editor={editor} />
          <View style={!largeText && styles.line}>
            <NumberField
              label="Вес, г"
              labelInside
              value={row.grams}
              onChangeText={(grams) => editor.changeRow(row.key, { grams })}
              style={!largeText && styles.weight}
              {...field('grams')}
            />
            <Tappable
              aria-expanded={isUnfolded}
              style={[styles.line, !largeText && styles.words]}
              onPress={() => setUnfolded(!isUnfolded)}
            >
              <FigureLine variant="meta" style={styles.words}>
                {`100 г: ${row.kcal || 0} ккал · Б ${row.protein || 0} · Ж ${row.fat || 0} · У ${row.carbs || 0}`}
              </FigureLine>
              <Icon name={isUnfolded ? 'chevron-up' : 'chevron-down'} tone="muted" />
            </Tappable>
          </View>
          {isUnfolded && (
            <View style={styles.unfolded}>
              <TextField
                label="Название в рецепте"
                labelInside
                value={row.name}
                onChangeText={(name) => editor.changeRow(row.key, { name })}
                {...field('name')}
              />
              <MacroFields
                labelInside
                field={(name) => ({
                  value: row[name],
                  // Here name is the macro's name, which is also its key in the draft: typing in
                  // the kcal field sends { kcal: text }. The square brackets make one handler do
                  // for each macro.
                  onChangeText: (text) => editor.changeRow(row.key, { [name]: text }),
                  ...field(name),
                })}
              />
            </View>
          )}
        </>
      ) : (
        <Tappable
          aria-label={row.name || FIND_FOOD}
          style={[styles.line, styles.search]}
          onPress={() => editor.pickFor(row.key)}
        >
          <Icon name="magnify" tone="muted" />
          <AppText variant="small" tone={row.name ? 'text' : 'muted'} style={styles.words}>
            {row.name || FIND_FOOD}
          </AppText>
        </Tappable>
      )}
      {isBegun && !isFinished(row) && (
        <AppText variant="small" tone="warning">
          {`Не сохранится: ${row.food_id ? 'укажи вес' : 'выбери продукт из базы'}.`}
        </AppText>
      )}
    </View>
  );
}

/**
 * The button runs changeFood, which clears the row's food and starts its search again. In the
 * sheet this leads from the weight back to the search.
 */
export function ChosenFood({ row, editor }: { row: IngredientDraft; editor: RecipeEditor }) {
  const largeText = useLargeText();
  return (
    <View style={!largeText && styles.line}>
      <View style={[styles.line, !largeText && styles.words]}>
        <Icon name="check-circle" tone="success" />
        <AppText variant="bodyStrong" style={styles.words}>
          <AppText variant="body" tone="muted">
            Выбрано:{' '}
          </AppText>
          {row.name}
        </AppText>
      </View>
      <Button
        variant="quiet"
        compact
        label="сменить"
        aria-label={`сменить: ${row.name}`}
        style={styles.link}
        onPress={() => editor.changeFood(row.key)}
      />
    </View>
  );
}

/**
 * Where large text takes away line, the words or weight style on its children goes too: flex: 1
 * and flexBasis share out width in a row, but in a column they would act on height.
 */
const styles = StyleSheet.create({
  row: { gap: space.xs, paddingBottom: space.md, borderTopWidth: 1, borderTopColor: lines.soft },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  // The icons line up with the fields; their touch areas reach into the card's padding.
  head: { gap: 0, marginRight: -space.md, marginBottom: -space.xs },
  unfolded: { gap: space.sm, marginTop: space.xs },
  words: { flex: 1 },
  weight: { flexBasis: '36%' },
  link: { alignSelf: 'flex-end', paddingHorizontal: space.xs },
  search: {
    justifyContent: 'flex-start',
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: lines.control,
    borderRadius: radius.control,
  },
});
