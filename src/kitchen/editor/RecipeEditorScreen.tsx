/*
 * Puts the recipe editor on screen: the basic fields, the ingredient rows and the sheet that finds
 * foods. Each mounted Editor makes one store and hands it to its children, which call its methods,
 * while useStore brings the changed state back. Coming into view starts a load. A successful save
 * sets savedTab in the store, and an effect here answers it by leaving for the library, so the
 * store itself does no navigation.
 */
import { router, useIsFocused, useNavigation } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type Address, addressId } from '@/lib/addressValues';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Chips } from '@/ui/Chips';
import { goBack } from '@/ui/goBack';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { NumberField } from '@/ui/NumberField';
import { Screen } from '@/ui/Screen';
import { TextField } from '@/ui/TextField';
import { space } from '@/ui/theme';
import { useFieldChain } from '@/ui/useFieldChain';
import { useOnFocus } from '@/ui/useOnFocus';
import { COOKING_METHODS } from '../recipes/recipeWords';
import { useStore } from '../useStore';
import { createRecipeEditor, type RecipeEditor, type RecipeEditorRouteParams } from './createRecipeEditor';
import { IngredientRow } from './IngredientRow';
import { IngredientSheet } from './IngredientSheet';
import { previewLine, type RecipeDraft } from './recipeDraft';

export function RecipeEditorScreen({ route }: { route: Address<RecipeEditorRouteParams> }) {
  const recipeId = addressId(route.recipe_id);
  // The key makes a new Editor when the id changes. Without it the store made at the first mount
  // would stay, and the screen would go on editing the earlier recipe.
  return <Editor key={recipeId} recipeId={recipeId} />;
}

/** The library underneath is the one to show, and keeps the week that it was opened for. */
function openLibrary(tab: string, screenBelow: { name: string; params?: object } | undefined) {
  // Only a food library directly below lends its params. The new tab is spread last and so wins:
  // if the library was opened on 'recipes' and a soup is saved, tab becomes 'soups' and the other
  // params stay. Spreading false or undefined adds nothing.
  const params = { ...(screenBelow?.name === 'food-library' && screenBelow.params), tab };
  // Goes back to the library already in the stack instead of putting a second one on top of the
  // finished editor.
  router.dismissTo({ pathname: '/plan/food-library', params });
}

function Editor({ recipeId }: { recipeId: string }) {
  // The function form runs once per mount; a direct call would build a new store on every render.
  const [editor] = useState(() => createRecipeEditor(recipeId));
  const { draft, loaded, isLoading, isSaving, errorText, savedTab } = useStore(editor);
  // A new recipe has its form at once. An existing one waits for its body, so nothing can be typed
  // over a recipe that has not arrived; if loading fails, the error and a retry take the place of
  // both the form and the save button.
  const hasForm = !recipeId || !!loaded;
  const isFocused = useIsFocused();
  // Coming back into view loads again, but load returns at once for a new recipe or an edited
  // draft, so typed text stays.
  useOnFocus(editor.load);
  const navigation = useNavigation();
  // Out of view it would take the place of whatever the member has gone to meanwhile.
  useEffect(() => {
    // The editor is the last route while in focus, so at(-2) is the screen below it, or undefined
    // if there is none. savedTab stays set, so a save that ends out of view is followed when the
    // focus returns.
    if (savedTab && isFocused) openLibrary(savedTab, navigation.getState()?.routes.at(-2));
  }, [savedTab, isFocused, navigation]);

  return (
    <Screen
      title={recipeId ? 'Редактировать рецепт' : 'Новый рецепт'}
      subtitle="Сохраняется в твою личную библиотеку"
      onBack={() => goBack('/plan/food-library')}
      footer={
        hasForm && (
          <>
            {!!errorText && <Notice kind="error" text={errorText} />}
            <Button
              label={isSaving ? 'Сохраняю...' : 'Сохранить рецепт'}
              busy={isSaving}
              onPress={editor.save}
            />
          </>
        )
      }
    >
      {!hasForm &&
        (isLoading ? (
          <Loading text="Загружаю рецепт..." />
        ) : (
          <LoadFailure text={errorText} onRetry={editor.load} />
        ))}
      {hasForm && (
        <>
          <Basics draft={draft} editor={editor} isNew={!recipeId} />
          <AppText variant="smallStrong" tone="accent">
            {previewLine(draft)}
          </AppText>
          <Card title="Ингредиенты">
            {draft.rows.map((row, index) => (
              <IngredientRow
                key={row.key}
                row={row}
                number={index + 1}
                isOnly={draft.rows.length === 1}
                editor={editor}
              />
            ))}
            <Button variant="secondary" icon="plus" label="Добавить" onPress={() => editor.addIngredient()} />
          </Card>
          <IngredientSheet editor={editor} />
        </>
      )}
    </Screen>
  );
}

/**
 * Each field sends just its own part, which editor.change merges into the draft. Servings and
 * yield stay as typed text, so a half-written "0," is left alone until the number is needed.
 */
function Basics({ draft, editor, isNew }: { draft: RecipeDraft; editor: RecipeEditor; isNew: boolean }) {
  // These are names within the chain and not keys of the draft: 'yield' stands for yieldFactor.
  // They follow the order on screen and must match the field(...) calls below.
  const field = useFieldChain(['title', 'servings', 'yield'], () => {});
  return (
    <Card title="Основное">
      <TextField
        label="Название"
        labelInside
        placeholder="Название: жульен, суп, запеканка..."
        autoFocus={isNew}
        value={draft.title}
        onChangeText={(title) => editor.change({ title })}
        {...field('title')}
      />
      <View style={styles.pair}>
        <NumberField
          label="Порций"
          labelInside
          value={draft.servings}
          onChangeText={(servings) => editor.change({ servings })}
          style={styles.half}
          {...field('servings')}
        />
        <NumberField
          label="Выход"
          labelInside
          value={draft.yieldFactor}
          onChangeText={(yieldFactor) => editor.change({ yieldFactor })}
          style={styles.half}
          {...field('yield')}
        />
      </View>
      <AppText variant="meta" tone="muted">
        Выход 0,9 значит: из 1000 г сырых ингредиентов получится примерно 900 г готового блюда.
      </AppText>
      <Chips
        label="Способ приготовления"
        options={COOKING_METHODS}
        selected={draft.method}
        onPress={(method) => editor.change({ method })}
      />
    </Card>
  );
}

/**
 * With minWidth: 0 a half is not held open by its content, so the two number fields stay equally
 * wide.
 */
const styles = StyleSheet.create({
  pair: { flexDirection: 'row', gap: space.sm },
  half: { flex: 1, minWidth: 0 },
});
