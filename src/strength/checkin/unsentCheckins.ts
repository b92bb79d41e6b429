/** Results that the member has saved and the service has not confirmed. They wait here; nothing sends them by itself. */
import { addDays, localToday } from '@/lib/localDay';
import { readRecords } from '@/lib/read';
import { createStoredRecord } from '@/lib/storedRecord';
import { type CheckinReport, readCheckinReport } from '@/lib/strength/checkinsClient';

const KEPT_DAYS = 21;

const record = createStoredRecord<{ reports: CheckinReport[] }>('unsentCheckins', {
  version: 1,
  maxChars: 100_000,
  decode({ reports }) {
    const oldest = addDays(localToday(), -KEPT_DAYS);
    return {
      reports: readRecords(reports)
        .map(readCheckinReport)
        .filter(({ day_ymd }) => day_ymd >= oldest),
    };
  },
});

export const readUnsentCheckins = async (userId: string) => (await record.read(userId))?.reports ?? [];

/** One a day, as on the service. False when the phone could not store it. */
export function keepUnsentCheckin(report: CheckinReport): Promise<boolean> {
  return record.update(report.user_id, (stored) => ({
    reports: [...(stored?.reports ?? []).filter(({ day_ymd }) => day_ymd !== report.day_ymd), report],
  }));
}

/** Only if it is still the one that was sent: what was typed since has not arrived. */
export async function dropUnsentCheckin(sent: CheckinReport): Promise<void> {
  const sentText = JSON.stringify(readCheckinReport({ ...sent }));
  await record.update(sent.user_id, (stored) => ({
    reports: (stored?.reports ?? []).filter((report) => JSON.stringify(report) !== sentText),
  }));
}
