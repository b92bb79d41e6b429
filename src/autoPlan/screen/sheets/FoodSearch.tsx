import { memo, type ReactNode } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { fmt } from '@/lib/autoPlan/figures';
import type { NutritionFood } from '@/lib/nutrition/libraryFood';
import { readText } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { Body } from '@/ui/Body';
import { Button } from '@/ui/Button';
import { ChoiceRow } from '@/ui/ChoiceRow';
import { Icon } from '@/ui/Icon';
import { List } from '@/ui/List';
import { Notice } from '@/ui/Notice';
import { NumberField } from '@/ui/NumberField';
import { TextField } from '@/ui/TextField';
import { useTextScale } from '@/ui/textScale';
import { radius, space, surfaces } from '@/ui/theme';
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
  const largeText = useLargeText();
  const gramsWidth = 64 + 28 * useTextScale();
  return (
    <View style={styles.fields}>
      <TextField
        label="Найти продукт"
        labelInside
        placeholder="Найти продукт"
        icon={largeText ? undefined : 'magnify'}
        returnKeyType="search"
        autoCorrect={false}
        value={sheet.query}
        onChangeText={actions.setSearchQuery}
        style={styles.fill}
      />
      <NumberField
        label="Граммы"
        labelInside
        placeholder="г"
        unit={sheet.gramsText && 'г'}
        value={sheet.gramsText}
        onChangeText={actions.setSearchGrams}
        style={{ width: gramsWidth }}
      />
    </View>
  );
}

export function SearchOutcome({ sheet, actions }: SearchProps) {
  const { searching, errorText, results, groups, query } = sheet;
  if (searching)
    return (
      <Remark>
        <Notice kind="busy" text="Ищу продукты" />
      </Remark>
    );
  if (errorText) {
    return (
      <Remark>
        <View style={styles.failure}>
          <Icon name="alert-circle-outline" tone="danger" />
          <AppText role="alert" aria-live="polite" variant="smallStrong" tone="danger" style={styles.fill}>
            {errorText}
          </AppText>
        </View>
      </Remark>
    );
  }
  if (results.length > 0 || groups.length > 0) {
    return (
      <FoundFoods
        results={results}
        groups={groups}
        chosenFood={sheet.chosenFood}
        gramsText={sheet.gramsText}
        onSelect={actions.selectSearchFood}
      />
    );
  }
  return (
    <Remark>
      <View style={styles.prompt}>
        <AppText role="status" variant="small" tone="soft" centered>
          {query.trim().length < MIN_QUERY_LENGTH
            ? 'Начните вводить название продукта.'
            : 'Ничего не найдено. Можно ввести своё.'}
        </AppText>
        <Button variant="quiet" label="Ввести вручную" onPress={() => actions.setAddMode('manual')} />
      </View>
    </Remark>
  );
}

function Remark({ children }: { children: ReactNode }) {
  return <Body bottomInset={0}>{children}</Body>;
}

interface FoundFoodsProps extends Pick<AddSheet, 'results' | 'groups' | 'chosenFood' | 'gramsText'> {
  onSelect: (food: NutritionFood) => void;
}

function FoundFoods({ results, groups, chosenFood, gramsText, onSelect }: FoundFoodsProps) {
  const lines = [...results, ...groups.flatMap(({ title, variants }) => [readText(title), ...variants])];
  return (
    <List
      aria-label="Найденные продукты"
      data={lines}
      keyExtractor={(_, place) => String(place)}
      initialNumToRender={8}
      ItemSeparatorComponent={null}
      renderItem={({ item: line }) =>
        typeof line === 'string' ? (
          <AppText variant="eyebrow" tone="accentSoft" role="heading" aria-level={2} style={styles.group}>
            {line}
          </AppText>
        ) : (
          <FoundFood
            food={line}
            gramsText={gramsText}
            isChosen={chosenFood !== null && line.id === chosenFood.id}
            onSelect={onSelect}
          />
        )
      }
    />
  );
}

interface FoundFoodProps extends Pick<FoundFoodsProps, 'gramsText' | 'onSelect'> {
  food: NutritionFood;
  isChosen: boolean;
}

const FoundFood = memo(function FoundFood({ food, gramsText, isChosen, onSelect }: FoundFoodProps) {
  const draft = searchResultDraft(food, gramsText);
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

const styles = StyleSheet.create({
  fields: { flexDirection: 'row', gap: space.sm },
  fill: { flex: 1 },
  failure: {
    flexDirection: 'row',
    gap: space.md,
    padding: space.md,
    borderRadius: radius.control,
    backgroundColor: surfaces.danger,
  },
  prompt: {
    paddingHorizontal: space.md,
    paddingTop: space.lg,
    borderRadius: radius.control,
    backgroundColor: surfaces.control,
  },
  group: { paddingTop: space.lg, paddingBottom: space.xs },
});
