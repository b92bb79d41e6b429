/*
 * Lets the member search for a food, choose one and confirm it in place of the old one. Query,
 * results, choice, progress and error all come in as props, and each step is reported through a
 * callback, so nothing is remembered here. Choosing does not replace anything yet: it brings up
 * the button that submits the chosen food. While a replacement is being posted, the list and the
 * cancel button are disabled.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Notice } from '@/ui/Notice';
import { SearchField } from '@/ui/SearchField';
import { space } from '@/ui/theme';
import type { ReplacementChoice } from '../planTab';
import { FoodChoices, type OfferedFood } from './FoodChoices';

/**
 * Both the visible heading and the accessible name of the radio group.
 */
const TITLE = 'Чем заменить?';
/**
 * Caps the rows, not the search: of 23 foods found, the first 10 are shown in the order received,
 * and a narrower query is the way to the others.
 */
const MAX_SHOWN = 10;

interface ReplacementPickerProps<Food> extends ReplacementChoice<Food> {
  oldFoodName: string;
}

/** Opens under the row of the food that is to be replaced for this day. */
export function ReplacementPicker<Food extends OfferedFood>({
  oldFoodName,
  foodReplacementSearchQ,
  foodReplacementCandidatesLoading: isLoading,
  foodReplacementSearchResults: found,
  foodReplacementSelectedFood: chosen,
  foodReplacementPosting: isPosting,
  foodReplacementErr: errorText,
  onSearchChange,
  onSelectReplacement,
  onSubmitReplacement,
  onCancelReplacement,
}: ReplacementPickerProps<Food>) {
  // While loading, the notice replaces the list as well as the text for no results, so old results
  // cannot be pressed. The chosen food is named apart from the list, and so stays visible and can
  // be submitted even when a new search no longer contains it.
  return (
    <View style={styles.picker}>
      <View>
        <AppText variant="bodyStrong" role="heading" aria-level={4}>
          {TITLE}
        </AppText>
        <AppText variant="small" tone="muted">{`Сейчас: ${oldFoodName}`}</AppText>
      </View>
      <SearchField
        label="Найти замену"
        placeholder="Поиск среди разрешённых замен"
        value={foodReplacementSearchQ}
        onChangeText={onSearchChange}
      />
      {isLoading && <Notice kind="busy" text="Загружаю разрешённые варианты…" />}
      {!isLoading && found.length === 0 && (
        <AppText variant="small" tone="soft">
          Нет разрешённых вариантов замены.
        </AppText>
      )}
      {!isLoading && (
        <FoodChoices
          label={TITLE}
          foods={found.slice(0, MAX_SHOWN)}
          chosen={chosen}
          disabled={isPosting}
          onPress={(food) => onSelectReplacement?.(food)}
        />
      )}
      {chosen && <AppText variant="smallStrong">{`Выбрано: ${chosen.name}`}</AppText>}
      {!!errorText && <Notice kind="error" text={errorText} />}
      <ButtonRow>
        <Button variant="secondary" label="Отмена" disabled={isPosting} onPress={onCancelReplacement} />
        {chosen && (
          <Button
            label={isPosting ? 'Применяю…' : 'Применить замену'}
            busy={isPosting}
            onPress={() => onSubmitReplacement?.(chosen)}
          />
        )}
      </ButtonRow>
    </View>
  );
}

const styles = StyleSheet.create({ picker: { gap: space.md } });
