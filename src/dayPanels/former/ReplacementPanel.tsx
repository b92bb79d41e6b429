import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Notice } from '@/ui/Notice';
import { SearchField } from '@/ui/SearchField';
import { radius, space, surfaces } from '@/ui/theme';
import { FoodChoices } from './FoodChoices';
import type { FoodReplacementTarget } from './formerDayState';
import type { DayProps } from './NutritionCard';

interface ReplacementPanelProps extends DayProps {
  target: FoodReplacementTarget;
}

/** Stands under the food that is to be replaced. */
export function ReplacementPanel({ target, state, actions }: ReplacementPanelProps) {
  const {
    foodReplacementSearchResults: results,
    foodReplacementSelectedFood: chosen,
    foodReplacementCandidatesLoading: isLoading,
    foodReplacementPosting: isPosting,
    foodReplacementErr: error,
  } = state;
  return (
    <View style={styles.panel}>
      <View>
        <AppText variant="bodyStrong">Чем заменить?</AppText>
        <AppText variant="small" tone="muted">{`Сейчас: ${target.oldFoodName}`}</AppText>
      </View>
      <SearchField
        label="Найти замену"
        placeholder="Поиск среди разрешённых замен"
        value={state.foodReplacementSearchQ}
        onChangeText={actions.onSearchChange}
      />
      {isLoading && <Notice kind="busy" text="Загружаю разрешённые варианты…" />}
      {!isLoading && results.length === 0 && (
        <AppText tone="muted">Нет разрешённых вариантов замены.</AppText>
      )}
      {!isLoading && (
        <FoodChoices
          label="Чем заменить?"
          foods={results}
          chosen={chosen}
          disabled={isPosting}
          onPress={actions.onSelectReplacement}
        />
      )}
      {!!error && <Notice kind="error" text={error} />}
      {chosen && <AppText variant="smallStrong">{`Выбрано: ${chosen.name}`}</AppText>}
      <ButtonRow>
        <Button
          variant="secondary"
          label="Отмена"
          disabled={isPosting}
          onPress={actions.onCancelReplacement}
        />
        {chosen && (
          <Button
            label={isPosting ? 'Применяю…' : 'Применить замену'}
            busy={isPosting}
            onPress={() => actions.submitFoodReplacement(chosen)}
          />
        )}
      </ButtonRow>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    gap: space.md,
    padding: space.md,
    borderRadius: radius.control,
    backgroundColor: surfaces.control,
  },
});
