/*
 * Shows the sheet in which the grams of one food are edited. The whole state lives in the `edit`
 * store: the sheet subscribes to it, sends typed text and presses back, and redraws from the next
 * snapshot.
 */
import { useSyncExternalStore } from 'react';
import { formatNumber, parseTypedNumber } from '@/lib/numbers';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Notice } from '@/ui/Notice';
import { NumberField } from '@/ui/NumberField';
import { Sheet } from '@/ui/Sheet';
import type { MealItemGramsEdit } from './createMealItemGramsEdit';

export function MealItemGramsSheet({ edit }: { edit: MealItemGramsEdit }) {
  // `subscribe` and `get` are passed without their object, so they must work without `this`. `get`
  // has to return the same snapshot until something changes, or React would keep rendering again.
  const { isOpen, target, gramsText, isSaving, errorText } = useSyncExternalStore(edit.subscribe, edit.get);
  // Text that does not parse counts as 0, so an empty field, "0" and a negative number all keep
  // the save button disabled. While saving, the field is read-only and neither cancelling nor
  // closing is possible.
  return (
    <Sheet
      open={isOpen}
      eyebrow="Граммы продукта"
      title={target?.foodName ?? 'Продукт'}
      closeDisabled={isSaving}
      onClose={edit.clearMealItemGramsEditTarget}
      footer={
        <ButtonRow>
          <Button
            variant="secondary"
            label="Отмена"
            disabled={isSaving}
            onPress={edit.clearMealItemGramsEditTarget}
          />
          <Button
            label={isSaving ? 'Сохраняю' : 'Сохранить'}
            busy={isSaving}
            disabled={(parseTypedNumber(gramsText) ?? 0) <= 0}
            onPress={edit.submitMealItemGramsEdit}
          />
        </ButtonRow>
      }
    >
      <Notice
        text={`Сейчас ${formatNumber(target?.oldGrams ?? 0)} г · остальные неподтверждённые приёмы дня будут пересчитаны по тем же продуктам.`}
      />
      <NumberField
        label="Граммы"
        value={gramsText}
        readOnly={isSaving}
        error={errorText}
        onChangeText={edit.onGramsChange}
        onSubmitEditing={edit.submitMealItemGramsEdit}
      />
    </Sheet>
  );
}
