/*
 * Lays out a recipe with its calculation: yield and servings, macros, portions of the group,
 * steps, nutrients, tips, ingredients, shopping and notes. The description, steps and tips come
 * from the recipe, nearly all the figures from the calculation. Nothing is calculated here; values
 * are only formatted, and the small components below each draw one kind of box or line. Group
 * portions and steps disappear when empty, while nutrients, ingredients and shopping keep their
 * section and say that there is nothing yet.
 */
import { StyleSheet, View } from 'react-native';
import { MACRO_LETTERS } from '@/lib/nutrition/macros';
import type { Macros } from '@/lib/nutrition/per100';
import { AppText } from '@/ui/AppText';
import { ProgressBar } from '@/ui/ProgressBar';
import { StepNumber } from '@/ui/StepNumber';
import { radius, space, surfaces } from '@/ui/theme';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { RecipeCalculation } from '../recipes/calculation';
import type { RecipeBody } from '../recipes/recipe';
import { Bullets, figure, FoodLine, Pair, Remark, Section, Summary } from './pieces';

const { nutrient, colors } = vmPremiumTheme;

/**
 * Keyed by the nutrient's id, not by its title, which is a text for display.
 */
const NUTRIENT_COLORS = new Map<string, string>([
  ['fiber_g', nutrient.fiber],
  ['sugar_g', colors.violet],
  ['sodium_mg', colors.amber],
  ['calcium_mg', colors.blue],
  ['iron_mg', colors.gold],
  ['omega3_g', nutrient.water],
]);

const NOTES = new Map([
  [
    'ready_yield_is_estimated_not_user_weighed',
    'Готовый выход рассчитан автоматически, без взвешивания кастрюли.',
  ],
  [
    'shopping_items_are_ingredients_not_ready_recipe',
    'В закупке считаются сырые ингредиенты, а не готовое блюдо.',
  ],
  ['family_mode_ignores_user_selected_servings', 'В режиме группы порции считает система под участников.'],
]);

/**
 * An id without a colour of its own takes that of the calories, so a new nutrient can be drawn
 * before it is listed.
 */
const nutrientColor = (id: string) => NUTRIENT_COLORS.get(id) ?? nutrient.calories;
/**
 * A code that is not listed is shown as it came, so a new kind of note is not lost, only
 * untranslated.
 */
const noteRu = (code: string) => NOTES.get(code) ?? code;

interface RecipeViewProps {
  recipe: RecipeBody;
  calculation: RecipeCalculation;
}

export function RecipeView({ recipe, calculation }: RecipeViewProps) {
  // Servings from the calculation go first, and those of the recipe fill in only for null or
  // undefined: a calculated 0 stays 0. An ingredient with 120 g and 80 kcal reads "120 г · 80
  // ккал"; when its kcal is null, that part is filtered out before joining, so no separator is
  // left hanging.
  const { readyGrams, servings, per100, perPortion, familyPortions, ingredients, notes } = calculation;
  return (
    <>
      <Summary
        facts={[
          ['Готового блюда', figure(readyGrams, ' г')],
          ['Порций', figure(servings ?? recipe.servings)],
        ]}
        text={recipe.description || 'Выход считается автоматически: система не просит взвешивать кастрюлю.'}
      />
      <Section title="КБЖУ">
        <Pair>
          <MacroBox label="100 г готового" macros={per100} />
          <MacroBox label="1 порция" macros={perPortion} />
        </Pair>
      </Section>
      {familyPortions.length > 0 && (
        <Section title="Порции в группе" hint="на 1 приём">
          {familyPortions.map(({ name, grams, macros }, index) => (
            <FoodLine
              key={index}
              name={name}
              amount={figure(macros?.kcal, ' ккал')}
              notes={[
                figure(grams, ' г готового блюда'),
                MACRO_LETTERS.map(([letter, key]) => `${letter} ${figure(macros?.[key])}`).join(' · '),
              ]}
            />
          ))}
        </Section>
      )}
      {recipe.steps.length > 0 && (
        <Section title="Как приготовить">
          {recipe.steps.map((step, index) => (
            <Step key={index} number={index + 1} text={step} />
          ))}
        </Section>
      )}
      <Nutrients {...calculation} />
      <Bullets title="Советы" lines={recipe.tips} />
      <Section title="Ингредиенты">
        {ingredients.map(({ name, grams, kcal, note }, index) => (
          <FoodLine
            key={index}
            name={name}
            amount={[figure(grams, ' г'), kcal !== null && figure(kcal, ' ккал')].filter(Boolean).join(' · ')}
            notes={[note]}
          />
        ))}
        {ingredients.length === 0 && <Remark>Ингредиенты пока не рассчитаны.</Remark>}
      </Section>
      <ShoppingItems items={calculation.shoppingItems} />
      <Bullets title="Важно" lines={notes.map(noteRu)} />
    </>
  );
}

/**
 * Takes the whole calculation, spread into props. Lacking data changes only the hint; the lines
 * and both remarks depend on their own values, so the remark on unknown nutrients can stand under
 * a list that is partly filled.
 */
function Nutrients({ nutrients, lacksNutrientData, hasUnknownNutrients }: RecipeCalculation) {
  return (
    <Section title="Нутриенты" hint={lacksNutrientData ? 'нет данных' : 'расчёт по базе'}>
      {nutrients.map((line, index) => (
        <NutrientLine key={index} {...line} />
      ))}
      {nutrients.length === 0 && <Remark>В продуктовой базе пока нет данных по микронутриентам.</Remark>}
      {hasUnknownNutrients && (
        <Remark>
          Неизвестные нутриенты не считаются нулём: если данных нет, экран честно показывает “нет данных”.
        </Remark>
      )}
    </Section>
  );
}

/**
 * The section stays when the list is empty, with a remark in place of the lines.
 */
function ShoppingItems({ items }: { items: RecipeCalculation['shoppingItems'] }) {
  return (
    <Section title="Что купить">
      {items.map(({ name, grams, note }, index) => (
        <FoodLine key={index} name={name} amount={figure(grams, ' г')} notes={[note]} />
      ))}
      {items.length === 0 && <Remark>Список покупки пока не рассчитан.</Remark>}
    </Section>
  );
}

/**
 * Without macros the box keeps all its rows and hands undefined to the formatter, so the two boxes
 * of the pair stay alike in shape. The theme's nutrient colours are looked up by the same keys as
 * the macros and need an entry for each.
 */
function MacroBox({ label, macros }: { label: string; macros: Macros | null }) {
  return (
    <View style={styles.box}>
      <Remark>{label}</Remark>
      <AppText variant="subheading" color={nutrient.calories}>
        {figure(macros?.kcal, ' ккал')}
      </AppText>
      {MACRO_LETTERS.map(([letter, key]) => (
        <AppText key={key} variant="smallStrong" color={nutrient[key]}>
          {`${letter} ${figure(macros?.[key], ' г')}`}
        </AppText>
      ))}
    </View>
  );
}

/**
 * The number is expected to count from 1; the caller adds it to the index.
 */
function Step({ number, text }: { number: number; text: string }) {
  return (
    <View style={styles.step}>
      <StepNumber number={number} />
      <AppText style={styles.words}>{text}</AppText>
    </View>
  );
}

/**
 * The percent is printed as it comes, so the stop at 100 has to be made before it gets here.
 */
function NutrientLine({ id, title, total, unit, percent }: RecipeCalculation['nutrients'][number]) {
  const color = nutrientColor(id);
  // Only null means unknown. A total of 0 is a real value and is shown with its percent, while
  // null gives the words for no data, a dash and an empty bar, even if a percent came along.
  const isKnown = total !== null;
  // Also goes into the label of the bar, so an unknown amount is named there too and not taken for
  // zero.
  const amount = isKnown ? figure(total, ` ${unit}`) : 'нет данных';
  return (
    <View style={styles.nutrient}>
      <View style={styles.legend}>
        <View style={[styles.square, { backgroundColor: color }]} />
        <AppText variant="smallStrong" style={styles.words}>
          {title}{' '}
          <AppText variant="small" tone="muted">
            {amount}
          </AppText>
        </AppText>
        <AppText variant="smallStrong" color={color}>
          {isKnown ? `${percent}%` : '—'}
        </AppText>
      </View>
      <ProgressBar value={isKnown ? percent : 0} max={100} color={color} label={`${title}: ${amount}`} />
    </View>
  );
}

/**
 * The words take all the width that is left, which wraps a long step beside its number and pushes
 * the percent of a nutrient to the far edge.
 */
const styles = StyleSheet.create({
  box: { gap: space.xxs, padding: space.md, borderRadius: radius.control, backgroundColor: surfaces.control },
  step: { flexDirection: 'row', gap: space.md },
  words: { flex: 1 },
  nutrient: { gap: space.xs },
  legend: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  square: { width: space.sm, height: space.sm, borderRadius: space.xxs },
});
