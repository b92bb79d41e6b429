/*
 * Lets the user add a product to a meal, either by searching or by typing the values in. Both
 * modes lead to one candidate item, worked out by the caller: it feeds the "after" figure, the
 * manual form's preview and the readiness of the footer button. The sheet's own state is only
 * whether its content area is short, which decides how much of the controls is shown. Closing and
 * cancelling run the same action.
 */
import { useEffect, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { fmt } from '@/lib/autoPlan/figures';
import { Segmented } from '@/ui/Segmented';
import { Sheet } from '@/ui/Sheet';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useTyping } from '@/ui/useTyping';
import type { AutoPlanDraftItem } from '../../draft/draftItem';
import type { ManualFields } from '../../draft/newItems';
import type { AddSheet, EditorActions } from '../../state/editorState';
import { FigureBoxes } from './FigureBoxes';
import { SearchFields, SearchOutcome } from './FoodSearch';
import { ManualForm } from './ManualForm';
import { SheetFooter } from './SheetFooter';

const MODES = [
  { value: 'search', label: 'Поиск' },
  { value: 'manual', label: 'Вручную' },
] as const;

/** Below this, as with the keyboard up, the controls would leave no room for what was found. */
const ROOMY_HEIGHT = 440;

interface AddProductSheetProps {
  sheet: AddSheet;
  mealTitle: string;
  mealKcal: number;
  /**
   * Held by the caller rather than by the form, so the candidate can be computed from the same
   * values.
   */
  manualFields: ManualFields;
  /** What "Добавить" would add. */
  candidate: AutoPlanDraftItem | null;
  saving: boolean;
  actions: EditorActions;
}

export function AddProductSheet(props: AddProductSheetProps) {
  const { sheet, mealTitle, candidate, saving, actions } = props;
  // The keyboard is dismissed in the cleanup, which runs when the sheet stops being visible or
  // unmounts. A hidden sheet registers no cleanup, so it does not close a keyboard opened
  // elsewhere.
  useEffect(() => (sheet.visible ? () => Keyboard.dismiss() : undefined), [sheet.visible]);

  return (
    <Sheet
      tall
      scroll={false}
      open={sheet.visible}
      eyebrow="Добавить продукт"
      title={mealTitle}
      onClose={actions.clearAddSheet}
      footer={
        <SheetFooter
          label="Добавить"
          isReady={candidate !== null}
          saving={saving}
          onApply={actions.applyAddProduct}
          onCancel={actions.clearAddSheet}
        />
      }
    >
      <Content {...props} />
    </Sheet>
  );
}

/**
 * A missing candidate counts as 0 kcal, so both figures agree until something is chosen: a 500
 * kcal meal stays at 500, and a 120 kcal candidate makes it 620. A tap on the free area of the
 * controls closes the keyboard; with the keyboard down that area does not claim the touch.
 */
function Content({ sheet, mealKcal, manualFields, candidate, actions }: AddProductSheetProps) {
  // Set from the height of the whole content view, not of the controls, and false until the first
  // layout is reported.
  const [isShort, setIsShort] = useState(false);
  const largeText = useLargeText();
  const typing = useTyping();
  // All three conditions must hold before the figures and the mode switch give way to the fields.
  // They come back as soon as typing ends, so the user can still change the mode.
  const fieldsOnly = isShort && largeText && typing;

  return (
    <View
      style={styles.content}
      onLayout={({ nativeEvent }) => setIsShort(nativeEvent.layout.height < ROOMY_HEIGHT)}
    >
      <View
        style={styles.controls}
        onStartShouldSetResponder={() => Keyboard.isVisible()}
        onResponderRelease={() => Keyboard.dismiss()}
      >
        {!fieldsOnly && (
          <>
            <FigureBoxes
              slim={isShort}
              before={{ label: 'Сейчас', value: `${fmt(mealKcal)} ккал` }}
              after={{ label: 'После выбора', value: `${fmt(mealKcal + (candidate?.kcal ?? 0))} ккал` }}
            />
            <Segmented
              label="Как добавить"
              options={MODES}
              selected={sheet.mode}
              onPress={actions.setAddMode}
            />
          </>
        )}
        {sheet.mode === 'search' && <SearchFields sheet={sheet} actions={actions} />}
      </View>
      {sheet.mode === 'search' ? (
        <SearchOutcome sheet={sheet} actions={actions} />
      ) : (
        <ManualForm
          fields={manualFields}
          preview={candidate}
          onChange={actions.setManualField}
          onAdd={actions.applyAddProduct}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  content: { flex: 1 },
  controls: { gap: space.sm, paddingHorizontal: space.lg, paddingBottom: space.xs },
});
