import { useEffect } from 'react';
import { LEAVE_MS } from '@/ui/motion';
import { useFieldChain } from '@/ui/useFieldChain';
import { useLatest } from '@/ui/useLatest';
import type { CabinetProps } from './cabinetProps';
import { EDITED_FIELDS } from './memberForm';

/** An alert keeps the focus, and with it the keyboard, until it has faded. */
const AFTER_ALERT_MS = 2 * LEAVE_MS;

export type EditedFields = ReturnType<typeof useEditedFields>;

/** The chain of the fields that a member edits. After an alert about one of them the cursor goes there. */
export function useEditedFields({ cabinet: { editing }, state: { asked } }: CabinetProps) {
  const fields = useFieldChain(EDITED_FIELDS, editing.saveMemberProfileChanges);
  const focus = useLatest(fields.focus);
  useEffect(() => {
    if (!asked) return;
    const timer = setTimeout(() => focus(asked.field), AFTER_ALERT_MS);
    return () => clearTimeout(timer);
  }, [asked, focus]);
  return fields;
}
