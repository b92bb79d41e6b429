import { ScrollView, StyleSheet, View } from 'react-native';
import { formatNumber } from '@/lib/numbers';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { FigureLine } from '@/ui/FigureLine';
import { SearchField } from '@/ui/SearchField';
import { Spinner } from '@/ui/Spinner';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space } from '@/ui/theme';
import type { ExpandedFoodPanelOptions, FoodReplacementCandidate } from '../planTab';

const MAX_SHOWN = 10;
const LIST_HEIGHT = 264;

/** Opens under the row of the food that is to be replaced for this day. */
export function ReplacementPicker({
  shownName,
  options,
}: {
  shownName: string;
  options: ExpandedFoodPanelOptions;
}) {
  const {
    foodReplacementTarget: target,
    foodReplacementSearchResults: found,
    foodReplacementSelectedFood: chosen,
    foodReplacementPosting: isPosting,
    foodReplacementErr: errorText,
  } = options;

  return (
    <View style={styles.picker}>
      <View>
        <AppText variant="bodyStrong" role="heading" aria-level={4}>
          Чем заменить?
        </AppText>
        <AppText variant="small" tone="muted">{`Сейчас: ${target?.oldFoodName || shownName}`}</AppText>
      </View>
      <SearchField
        label="Поиск"
        placeholder="Поиск среди разрешённых замен"
        value={options.foodReplacementSearchQ}
        onChangeText={options.onSearchChange}
      />
      {options.foodReplacementCandidatesLoading ? (
        <View role="status" style={styles.waiting}>
          <Spinner />
          <AppText variant="small" tone="soft">
            Загружаю разрешённые варианты…
          </AppText>
        </View>
      ) : found.length > 0 ? (
        <ScrollView nestedScrollEnabled keyboardShouldPersistTaps="handled" style={styles.list}>
          <View role="radiogroup" aria-label="Чем заменить?">
            {found.slice(0, MAX_SHOWN).map((candidate) => (
              <CandidateRow
                key={`${candidate.id} ${candidate.replacementVariantId ?? ''}`}
                candidate={candidate}
                isChosen={candidate.id === chosen?.id}
                disabled={isPosting}
                onPress={() => options.onSelectReplacement?.(candidate)}
              />
            ))}
          </View>
        </ScrollView>
      ) : (
        <AppText variant="small" tone="soft">
          Нет разрешённых вариантов замены.
        </AppText>
      )}
      {chosen && <AppText variant="smallStrong">{`Выбрано: ${chosen.name}`}</AppText>}
      {!!errorText && (
        <AppText variant="small" tone="danger" role="alert">
          {errorText}
        </AppText>
      )}
      <ButtonRow>
        <Button
          variant="secondary"
          label="Отмена"
          disabled={isPosting}
          onPress={options.onCancelReplacement}
        />
        {chosen && (
          <Button
            label={isPosting ? 'Применяю…' : 'Применить замену'}
            busy={isPosting}
            onPress={() => options.onSubmitReplacement?.(chosen)}
          />
        )}
      </ButtonRow>
    </View>
  );
}

interface CandidateRowProps {
  candidate: FoodReplacementCandidate;
  isChosen: boolean;
  disabled: boolean;
  onPress: () => void;
}

function CandidateRow({ candidate, isChosen, disabled, onPress }: CandidateRowProps) {
  const { suggestedGrams = 0, suggestedMacros, per100, name } = candidate;
  const isSuggested = suggestedGrams > 0;
  const { kcal = 0, protein = 0, fat = 0, carbs = 0 } = (isSuggested ? suggestedMacros : per100) ?? {};
  const amount = isSuggested ? formatNumber(suggestedGrams) : '100';
  return (
    <Tappable
      role="radio"
      aria-checked={isChosen}
      disabled={disabled}
      onPress={onPress}
      style={[styles.candidate, isChosen && selectedLook]}
    >
      <AppText variant="smallStrong" tone={isChosen ? 'accent' : 'text'}>
        {name}
      </AppText>
      <FigureLine variant="meta">
        {`${amount} г: ${formatNumber(kcal)} ккал • Б ${formatNumber(protein)}г • Ж ${formatNumber(fat)}г • У ${formatNumber(carbs)}г`}
      </FigureLine>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  picker: { gap: space.md, paddingTop: space.sm, paddingBottom: space.md },
  waiting: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  list: { maxHeight: LIST_HEIGHT, borderRadius: radius.control, borderWidth: 1, borderColor: lines.control },
  candidate: {
    gap: space.xxs,
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: 'transparent',
  },
});
