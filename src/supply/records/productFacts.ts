import { isFigure, isPresent, readRecord, readText } from '@/lib/read';

/** Of the flavour, the item or the programme; the nearest one that has a field counts. */
export type SupplyProductInfo = ReturnType<typeof readProductInfo>;

export function readProductInfo(value: unknown) {
  const { composition, description } = readRecord(value);
  return { composition: textIfPresent(composition), description: textIfPresent(description) };
}

/** An empty text stays: it hides what the item or the programme would say. */
const textIfPresent = (value: unknown) => (isPresent(value) ? readText(value) : undefined);

/** Per 100 g. Undefined where the next source may answer, null for a figure that makes no sense. */
export function readProductFacts(value: unknown) {
  const { kcal_per100, protein_per100, fat_per100, carb_per100, info } = readRecord(value);
  return {
    kcal_per100: readFact(kcal_per100),
    protein_per100: readFact(protein_per100),
    fat_per100: readFact(fat_per100),
    carb_per100: readFact(carb_per100),
    info: readProductInfo(info),
  };
}

function readFact(value: unknown): number | null | undefined {
  if (!isPresent(value)) return undefined;
  return isFigure(value) && value >= 0 ? value : null;
}
