/*
 * Draws the sheet in which a product is replaced or removed across the week. Everything shown
 * comes from the state of the `replacement` object, and every press goes back to its actions, so
 * the sheet itself holds no choice or progress. The target decides the shape: one that allows
 * removal only gets a notice in place of the search and the candidates. While `work` is not null,
 * the search, the choices, the buttons and closing are all disabled, so that the target cannot
 * change under a running request.
 */
import { useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatNumber } from '@/lib/numbers';
import { foodVisibleName } from '@/plan/food/foodNames';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { ChoiceRow } from '@/ui/ChoiceRow';
import { Notice } from '@/ui/Notice';
import { SearchField } from '@/ui/SearchField';
import { Sheet } from '@/ui/Sheet';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { FoodReplacementCandidate, FoodReplacementTarget, PanelsPlanTab } from '../planTab';
import { type FoodReplacement, type FoodReplacementState, shownCandidatesOf } from './createFoodReplacement';
import { impactOf } from './replacementTarget';

interface FoodReplacementSheetProps {
  tab: PanelsPlanTab;
  replacement: FoodReplacement;
}

/** For a product of the whole week. The food of a single day is replaced under its row. */
export function FoodReplacementSheet({ tab, replacement }: FoodReplacementSheetProps) {
  // The tab's subscription also tells of changes in panel states, so it serves for this one.
  // `replacement.get` has to return the same object until something changes, or React would render
  // again without end.
  const state = useSyncExternalStore(tab.subscribe, replacement.get);
  const { target, selected, work, errorText } = state;
  const { actions, canRemoveFoodReplacementTarget } = replacement;
  const removalOnly = !!target?.removalOnly;
  const largeText = useLargeText();
  // Drawn in exactly one of two places: in the footer, or below the candidates when the text is
  // large. A sheet for removal only has no candidates, so there they stay in the footer at any
  // text size.
  const otherActions = (
    <ButtonRow>
      <Button
        variant="secondary"
        label="Отмена"
        disabled={work !== null}
        onPress={actions.onCancelReplacement}
      />
      {canRemoveFoodReplacementTarget(target) && (
        <Button
          variant="danger"
          label={work === 'removing' ? 'Удаляю' : 'Удалить'}
          busy={work === 'removing'}
          disabled={work !== null}
          onPress={actions.onRemoveProduct}
        />
      )}
    </ButtonRow>
  );
  // The button for replacing needs a chosen food and no running work. It is left out altogether
  // when the product can only be removed.
  const footer = (
    <>
      {/* Here it stays in sight, wherever in the list the choice was made. */}
      {!!errorText && <Notice kind="error" text={errorText} />}
      {!removalOnly && (
        <Button
          label={work === 'replacing' ? 'Применяю' : 'Заменить'}
          busy={work === 'replacing'}
          disabled={!selected || work !== null}
          onPress={() => selected && actions.onSubmitReplacement(selected)}
        />
      )}
      {(removalOnly || !largeText) && otherActions}
    </>
  );

  // A target without a `mode` is one food of one meal, which is handled under its row, so it must
  // not open this sheet.
  return (
    <Sheet
      open={!!target?.mode}
      tall={!removalOnly}
      eyebrow={removalOnly ? 'Удаление продукта' : 'Замена продукта'}
      title={target?.oldFoodName || 'Продукт'}
      closeDisabled={work !== null}
      onClose={actions.onCancelReplacement}
      footer={footer}
    >
      {target && <Reach target={target} />}
      {removalOnly ? (
        <Notice text="Продукт целевой программы нельзя заменить. Его можно удалить из ещё не подтверждённого рациона." />
      ) : (
        <>
          <Candidates state={state} actions={actions} />
          {largeText && otherActions}
        </>
      )}
    </Sheet>
  );
}

/** Where in the week the change applies, and how much of the product it touches. */
function Reach({ target }: { target: FoodReplacementTarget }) {
  // Missing amounts count as 0: the editable figure is then still drawn as "0 г", while the locked
  // one appears only above zero.
  const { mode, removalOnly, familyEditableGrams = 0, familyLockedGrams = 0 } = target;
  const impact = impactOf(target);
  return (
    <>
      {impact !== '' && <Notice icon="calendar-check-outline" text={impact} />}
      {mode === 'family_base' && (
        <View style={styles.figures}>
          <Figure label={removalOnly ? 'Удаляем' : 'Заменяем'} grams={familyEditableGrams} />
          {familyLockedGrams > 0 && <Figure label="Не трогаем" grams={familyLockedGrams} isLocked />}
        </View>
      )}
      {mode === 'my_family_restriction' && (
        <Notice
          icon="lock-outline"
          text="Меняем только ваши продукты, которые появились из-за ограничений или аллергий."
        />
      )}
    </>
  );
}

/**
 * Rounds for display only: 349.6 reads "350 г". A locked amount is muted to set it apart from the
 * one that will change.
 */
function Figure({ label, grams, isLocked }: { label: string; grams: number; isLocked?: boolean }) {
  return (
    <View>
      <AppText variant="small" tone="muted">
        {label}
      </AppText>
      <AppText variant="subheading" tone={isLocked ? 'muted' : 'text'}>
        {`${Math.round(grams)} г`}
      </AppText>
    </View>
  );
}

function Candidates({
  state,
  actions,
}: {
  state: FoodReplacementState;
  actions: FoodReplacement['actions'];
}) {
  const { search, selected, work, isLoadingCandidates } = state;
  // The notice about having no variants waits until loading has ended, as an empty list means
  // nothing before that. Candidates that are there already are drawn even during loading.
  const shown = shownCandidatesOf(state);
  return (
    <>
      <SearchField
        label="Найти замену"
        editable={work === null}
        value={search}
        onChangeText={actions.onSearchChange}
      />
      {isLoadingCandidates && <Notice kind="busy" text="Загружаю разрешённые варианты" />}
      {!isLoadingCandidates && shown.length === 0 && <Notice text="Нет разрешённых вариантов замены." />}
      <View role="radiogroup" aria-label="Варианты замены">
        {shown.map((food) => (
          <ChoiceRow
            key={food.id}
            name={foodVisibleName(food)}
            figures={figuresOf(food)}
            icon="swap-horizontal"
            isChosen={food.id === selected?.id}
            disabled={work !== null}
            onPress={() => actions.onSelectReplacement(food)}
          />
        ))}
      </View>
    </>
  );
}

/**
 * A food without `per100`, or with a figure left undefined, counts as 0 for the figures it lacks,
 * so the row keeps its four values. With only 120 kcal known, protein, fat and carbs are each
 * formatted from 0.
 */
function figuresOf({ per100 }: FoodReplacementCandidate): string {
  const exact = (value = 0) => formatNumber(value, 6);
  const { kcal, protein, fat, carbs } = per100 ?? {};
  return `100 г: ${exact(kcal)} ккал · Б ${exact(protein)} · Ж ${exact(fat)} · У ${exact(carbs)}`;
}

const styles = StyleSheet.create({
  figures: { flexDirection: 'row', flexWrap: 'wrap', gap: space.xl },
});
