import { createStoredRecord } from '@/lib/storedRecord';
import { type CheckinPage, readCheckinPage } from '@/lib/strength/checkinsClient';

/** The newest page of saved results. Without it a trained day would open as one that is still to be trained. */
export const keptJournal = createStoredRecord<CheckinPage>('strengthJournal', {
  version: 1,
  maxChars: 200_000,
  decode: ({ items, nextBefore }) => readCheckinPage(items, nextBefore),
});
