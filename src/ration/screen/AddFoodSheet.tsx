/*
 * Shows the sheet in which a food is added to the chosen meal or an existing row is edited. The
 * builder's state decides everything visible, and each press goes back through its actions; the
 * only state kept here is the measured height of the content. Search and manual entry share one
 * outcome block, which stands inside the manual form but below the list of foods. Failures of a
 * write appear in the footer, next to the buttons that repeat or cancel it. While the keyboard is
 * up on a small area, secondary parts give way to the list.
 */
import { useEffect, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { isUserFoodLibraryFood } from '@/lib/nutrition/libraryFood';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Checkbox } from '@/ui/Checkbox';
import { FigureLine } from '@/ui/FigureLine';
import { Segmented } from '@/ui/Segmented';
import { Sheet } from '@/ui/Sheet';
import { useTextScale } from '@/ui/textScale';
import { lines, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useTyping } from '@/ui/useTyping';
import type { RationActions } from '../builder/createRationBuilder';
import type { RationState } from '../builder/rationState';
import { macroLine, rawEquivalentText } from '../values/foodValues';
import { FailureNotice } from './FailureNotice';
import { FoodSearch } from './FoodSearch';
import { ManualFood } from './ManualFood';

const MODES = [
  { value: 'search', label: 'Поиск' },
  { value: 'manual', label: 'Вручную' },
] as const;

/** Below this, as with the keyboard up, what is not needed for typing leaves its room to the foods. */
const ROOMY_HEIGHT = 340;

interface AddFoodProps {
  state: RationState;
  actions: RationActions;
}

/**
 * While a save is running, closing and both buttons are held back, so the form can't be left
 * halfway through a write. Only errors of kind `write` are shown; a failed load isn't this sheet's
 * concern.
 */
export function AddFoodSheet({ state, actions }: AddFoodProps) {
  const { isAdding, form, busy, error } = state;
  // The cleanup does the work: it runs when `isAdding` turns false, or when the sheet is unmounted
  // while open, and puts the keyboard away. Opening does nothing.
  useEffect(() => (isAdding ? () => Keyboard.dismiss() : undefined), [isAdding]);
  const [label, busyLabel] = form.editedItem ? ['Сохранить', 'Сохраняю…'] : ['Добавить', 'Добавляю…'];

  return (
    <Sheet
      tall
      scroll={false}
      open={isAdding}
      eyebrow={form.editedItem ? 'Редактировать' : 'Добавить продукт'}
      title={state.meal.title}
      closeDisabled={busy}
      onClose={actions.cancelAdd}
      footer={
        <>
          {error?.of === 'write' && (
            <FailureNotice failure={error} isCoached={!!state.coached} onReload={actions.load} />
          )}
          <View style={styles.buttons}>
            <Button
              variant="secondary"
              label="Отмена"
              disabled={busy}
              onPress={actions.cancelAdd}
              style={styles.button}
            />
            <Button
              label={busy ? busyLabel : label}
              busy={busy}
              onPress={actions.submitFood}
              style={styles.button}
            />
          </View>
        </>
      }
    >
      <Content state={state} actions={actions} />
    </Sheet>
  );
}

function Content({ state, actions }: AddFoodProps) {
  const { form, reading, hits } = state;
  // Infinity until the first layout is measured, so nothing is hidden on the first render.
  const [height, setHeight] = useState(Infinity);
  // Raises the limit for the outcome block: at a scale of 1.5 it needs 340 × 1.5 = 510 points of
  // height while typing, since its lines grow with the text. The mode switch is compared with the
  // plain 340, and gives way only when the text is large too.
  const textScale = useTextScale();
  const largeText = useLargeText();
  const isTyping = useTyping();

  return (
    <View style={styles.content} onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
      {!(isTyping && largeText && height < ROOMY_HEIGHT) && (
        <View style={styles.modes}>
          <Segmented label="Как добавить" options={MODES} selected={form.mode} onPress={actions.setAddMode} />
        </View>
      )}
      {form.mode === 'manual' ? (
        <ManualFood form={form} reading={reading} actions={actions}>
          <Outcome state={state} actions={actions} />
        </ManualFood>
      ) : (
        <>
          <FoodSearch form={form} reading={reading} hits={hits} actions={actions} />
          {form.pickedFood && !(isTyping && height < ROOMY_HEIGHT * textScale) && (
            <View style={styles.outcome}>
              <Outcome state={state} actions={actions} brief={largeText} />
            </View>
          )}
        </>
      )}
    </View>
  );
}

/** `brief` leaves out the figures, which the picked food's row shows too. */
function Outcome({ state: { form, reading }, actions, brief }: AddFoodProps & { brief?: boolean }) {
  const rawHint = rawEquivalentText(form.pickedFood, reading.grams);
  // A food that is already in the member's library gets a note in place of the checkbox, so it
  // isn't offered for saving a second time.
  const keeping = isUserFoodLibraryFood(form.pickedFood) ? (
    <AppText variant="small" tone="success" style={styles.kept}>
      Уже в моих продуктах
    </AppText>
  ) : (
    <Checkbox
      label="Сохранить в мои продукты"
      checked={form.saveToMyFoods}
      onChange={actions.setSaveToMyFoods}
    />
  );
  // When a row is being edited, neither the note nor the checkbox is shown. With `brief` the block
  // may hold nothing else.
  return (
    <View>
      {!!rawHint && !brief && (
        <AppText variant="meta" tone="success">
          {rawHint}
        </AppText>
      )}
      {reading.preview && !brief && (
        <FigureLine variant="smallStrong" tone="accent">{`Итого: ${macroLine(reading.preview)}`}</FigureLine>
      )}
      {!form.editedItem && keeping}
    </View>
  );
}

/**
 * The footer buttons wrap and grow, so labels that don't fit side by side take a full line each.
 */
const styles = StyleSheet.create({
  content: { flex: 1 },
  modes: { paddingHorizontal: space.lg },
  outcome: {
    paddingHorizontal: space.lg,
    paddingTop: space.sm,
    borderTopWidth: 1,
    borderTopColor: lines.soft,
  },
  kept: { paddingVertical: space.md },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  button: { flexGrow: 1, paddingHorizontal: space.sm },
});
