import { keyValueStore } from '@/platform/keyValueStore';
import { notifications } from '@/platform/notifications';
import { addDays, type LocalDay, localDayAt, weekdayIndex } from '../localDay';
import { errorFields, log } from '../log';
import { parseJson } from '../read';
import { createSerialQueue } from '../serialQueue';

/** The ids of the two notices. The phone shows them every week until they are cancelled by these. */
const STORAGE_KEY = 'velmo.photoReminderId';

/** Two calls at once would each leave a pair, and only one could be cancelled. */
const calls = createSerialQueue();

/** The phone counts from 1 for Sunday. */
export const toTriggerWeekday = (day: LocalDay) => ((weekdayIndex(day) + 1) % 7) + 1;

/**
 * Reminds every week of a new body photo, on the weekday of `startMs` and on its eve, in place of an earlier reminder.
 * False when nothing was set: the phone has no notices, or the member doesn't allow them.
 */
export function reschedulePhotoReminderFrom(
  startMs: number,
  eveHour = 18,
  photoDayHour = 10,
): Promise<boolean> {
  return calls.run(async () => {
    if (!notifications.isAvailable()) {
      await keyValueStore.remove(STORAGE_KEY);
      return false;
    }
    if (!(await notifications.requestPermission())) return false;
    await cancelStored();
    await schedule(addDays(localDayAt(startMs), 7), eveHour, photoDayHour);
    return true;
  });
}

async function schedule(photoDay: LocalDay, eveHour: number, photoDayHour: number) {
  const ids: string[] = [];
  try {
    ids.push(
      await notifications.scheduleWeekly({
        title: '📷 Завтра день фото!',
        body: 'Подготовь освещение и одежду — завтра обновление формы!',
        weekday: toTriggerWeekday(addDays(photoDay, -1)),
        hour: eveHour,
        minute: 0,
      }),
    );
    ids.push(
      await notifications.scheduleWeekly({
        title: '📸 Обнови фото тела',
        body: 'Сегодня день обновления формы. Загрузи новое фото!',
        weekday: toTriggerWeekday(photoDay),
        hour: photoDayHour,
        minute: 0,
      }),
    );
    await keyValueStore.set(STORAGE_KEY, JSON.stringify(ids));
  } catch (error) {
    // Without its id in the store nothing could ever stop a notice.
    await Promise.allSettled(ids.map(notifications.cancel));
    throw error;
  }
}

export const cancelPhotoReminder = (): Promise<void> => calls.run(cancelStored);

/** If a notice can't be cancelled the ids stay, for another try. */
async function cancelStored() {
  const stored = notifications.isAvailable() && (await keyValueStore.get(STORAGE_KEY));
  if (stored) {
    const ids = parseJson(stored);
    await Promise.all((Array.isArray(ids) ? ids.map(String) : [stored]).map(notifications.cancel));
  }
  await keyValueStore.remove(STORAGE_KEY);
}

/** For the deletion of the account, which a notice that can't be cancelled must not hold up. */
export async function dropPhotoReminder(): Promise<void> {
  await cancelPhotoReminder().catch((error: unknown) =>
    log.warn('The photo reminder was not cancelled', errorFields(error)),
  );
}
