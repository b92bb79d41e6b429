/** A food that is being typed in by hand, with looks at its packet and the scales. */
import { DAY_MS } from '@/lib/clock';
import { type ConfirmedMealEdit, readMealEdit } from '@/lib/nutrition/confirmedMealEdit';
import { isRecord, readRecord, readText } from '@/lib/read';
import { createTypedForm } from '@/lib/typedForm';
import { type AddForm, EMPTY_FORM, TYPED_FIELDS, type TypedField } from './addForm';

type Texts = Record<TypedField, string> & Pick<AddForm, 'saveToMyFoods'>;

export const typedHelping = createTypedForm<{
  texts: Texts;
  /** Of the copy for the member's own foods, if that has been sent. Its answer may never have come. */
  requestId: string;
  /** Its last save, whose food may have arrived all the same. */
  failedSave: ConfirmedMealEdit | null;
}>('typedHelping', {
  version: 1,
  maxChars: 20_000,
  maxAgeMs: DAY_MS,
  decode({ texts, requestId, failedSave }) {
    const stored = readRecord(texts);
    const typed = Object.fromEntries(TYPED_FIELDS.map((field) => [field, readText(stored[field])]));
    return {
      texts: { ...textsOf(EMPTY_FORM), ...typed, saveToMyFoods: stored.saveToMyFoods === true },
      requestId: readText(requestId),
      failedSave: isRecord(failedSave) ? readMealEdit(failedSave) : null,
    };
  },
});

export const textsOf = ({ name, amount, kcal, protein, fat, carbs, saveToMyFoods }: AddForm): Texts => ({
  name,
  amount,
  kcal,
  protein,
  fat,
  carbs,
  saveToMyFoods,
});
