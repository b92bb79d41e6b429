/** A new food's values are copied from its packet, with the phone put down in between. */
import { DAY_MS } from '@/lib/clock';
import { readRecord, readText } from '@/lib/read';
import { createTypedForm } from '@/lib/typedForm';
import { type MacroTexts, macroTextsBy } from '../macroTexts';
import type { FoodUnit } from './kitchenLists';

export interface OwnFoodTexts {
  titleText: string;
  brandText: string;
  amountText: string;
  unit: FoodUnit;
  macroTexts: MacroTexts;
}

export const typedOwnFood = createTypedForm<{
  texts: OwnFoodTexts;
  /** Of the form's own save, if that has begun. Its answer may never have come. */
  requestId: string;
}>('typedOwnFood', {
  version: 1,
  maxChars: 5000,
  maxAgeMs: DAY_MS,
  decode({ texts, requestId }) {
    const { titleText, brandText, amountText, unit, macroTexts } = readRecord(texts);
    return {
      texts: {
        titleText: readText(titleText),
        brandText: readText(brandText),
        amountText: readText(amountText),
        unit: unit === 'ml' || unit === 'pcs' ? unit : 'g',
        macroTexts: macroTextsBy((name) => readText(readRecord(macroTexts)[name])),
      },
      requestId: readText(requestId),
    };
  },
});
