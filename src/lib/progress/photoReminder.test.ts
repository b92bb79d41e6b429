import { disk } from '@/platform/keyValueStore.memory';
import { notifications } from '@/platform/notifications';
import { notificationCentre } from '@/platform/notifications.memory';
import { purgeAllLocalAccountData } from '../accountDeletion/purge';
import { cancelPhotoReminder, reschedulePhotoReminderFrom } from './photoReminder';

const KEY = 'velmo.photoReminderId';
const MONDAY = new Date(2025, 2, 3, 15).getTime();
const SUNDAY = new Date(2025, 2, 30, 1, 30).getTime();

const times = () =>
  [...notificationCentre.reminders.values()].map(({ weekday, hour, minute }) => [weekday, hour, minute]);

test('the last reminder set is the one that comes, on the eve and on the day', async () => {
  const set = [reschedulePhotoReminderFrom(SUNDAY, 20, 9), reschedulePhotoReminderFrom(MONDAY)];
  expect(await Promise.all(set)).toEqual([true, true]);
  expect(times()).toEqual([
    [1, 18, 0],
    [2, 10, 0],
  ]);
  await reschedulePhotoReminderFrom(SUNDAY, 20, 9);
  expect(times()).toEqual([
    [7, 20, 0],
    [1, 9, 0],
  ]);
  expect(JSON.parse(disk.entries.get(KEY) ?? '')).toEqual([...notificationCentre.reminders.keys()]);
});

test('a member who refuses notices keeps the reminder they had, and is told that none was set', async () => {
  await reschedulePhotoReminderFrom(MONDAY);
  notificationCentre.allowed = false;
  expect(await reschedulePhotoReminderFrom(SUNDAY)).toBe(false);
  expect(times()).toHaveLength(2);

  notificationCentre.available = false;
  expect(await reschedulePhotoReminderFrom(SUNDAY)).toBe(false);
  expect(disk.entries.has(KEY)).toBe(false);
});

test('half a reminder is taken back', async () => {
  const schedule = notifications.scheduleWeekly;
  jest
    .spyOn(notifications, 'scheduleWeekly')
    .mockImplementationOnce(schedule)
    .mockRejectedValueOnce(new Error('too many alarms'));
  await expect(reschedulePhotoReminderFrom(MONDAY)).rejects.toThrow('too many alarms');
  expect(times()).toEqual([]);
});

test('a reminder stored by its bare id is cancelled', async () => {
  await reschedulePhotoReminderFrom(MONDAY);
  const [first = ''] = notificationCentre.reminders.keys();
  disk.entries.set(KEY, first);
  await cancelPhotoReminder();
  expect(notificationCentre.reminders.has(first)).toBe(false);
  expect(disk.entries.has(KEY)).toBe(false);
});

test('a deleted account is reminded of nothing, and a notice that stays does not stop the deletion', async () => {
  await reschedulePhotoReminderFrom(MONDAY);
  await purgeAllLocalAccountData();
  expect(times()).toEqual([]);

  await reschedulePhotoReminderFrom(MONDAY);
  jest.spyOn(notifications, 'cancel').mockRejectedValue(new Error('busy'));
  await purgeAllLocalAccountData();
  expect(disk.entries.has(KEY)).toBe(false);
});
