import { type FormPlace, forgetForms } from '@/coaching/commands/keptForms';

const SHEETS = 'schedule sheet';

/** Each has its own entries: what was entered at 12:00 must not turn up in a booking at 15:00. */
export const sheetPlace = (owner: string, sheet: string): FormPlace => ({
  owner,
  object: `${SHEETS} ${sheet}`,
});

export const forgetSheets = (owner: string) => forgetForms(owner, SHEETS);
