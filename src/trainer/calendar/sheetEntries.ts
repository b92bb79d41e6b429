import { type FormPlace, keepForm } from '@/coaching/commands/keptForms';

/** Of one sheet only, the last one: what was entered at 12:00 must not turn up in a booking at 15:00. */
export const sheetPlace = (owner: string, sheet: string): FormPlace => ({
  owner,
  object: 'schedule',
  revision: sheet,
});

export const forgetSheet = (owner: string) => keepForm(sheetPlace(owner, ''), {});
