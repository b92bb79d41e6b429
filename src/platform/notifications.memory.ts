/*
 * Plays the system's notification centre. Channels, reminders and the last tap live on the memory
 * phone and outlast a restart, while tap listeners and the presentation rule belong to one run and
 * must be set again after it.
 */
import { phonePart } from './memoryPhone';
import type {
  NoticeData,
  NotificationChannel,
  Notifications,
  NotificationTap,
  WeeklyReminder,
} from './notifications.types';
import { createSignal } from './signal';

export const notificationCentre = phonePart('notificationCentre', () => ({
  available: true,
  /** The member's answer when asked. */
  allowed: true,
  pushToken: 'ExponentPushToken[test]',
  channels: new Map<string, NotificationChannel>(),
  reminders: new Map<string, WeeklyReminder>(),
  lastReminderNumber: 0,
  lastTap: null as NotificationTap | null,
}));

const taps = createSignal<NotificationTap>();
// Without a rule the system shows nothing while the app runs.
let presentationRule = (_data: NoticeData) => false;

/**
 * Applies the rule set last, which is how a test learns whether a notice would appear in the
 * running app.
 */
export const wouldShowNotice = (data: NoticeData) => presentationRule(data);

export function tapNotification(tap: NotificationTap) {
  // Stored before the listeners hear of it, so one that calls `getLastTap` or `clearLastTap` deals
  // with this tap.
  notificationCentre.lastTap = tap;
  taps.emit(tap);
}

export const notifications: Notifications = {
  isAvailable: () => notificationCentre.available,
  requestPermission: async () => notificationCentre.allowed,
  getPushToken: async () => notificationCentre.pushToken,
  setChannel: async (channel) => void notificationCentre.channels.set(channel.id, channel),
  setPresentationRule: async (isShown) => void (presentationRule = isShown),
  listenToTaps: async (listener) => taps.listen(listener),
  getLastTap: async () => notificationCentre.lastTap,
  clearLastTap: async () => void (notificationCentre.lastTap = null),
  async scheduleWeekly(reminder) {
    // The first id is "reminder-1". The counter outlasts a restart, so a new run can't overwrite
    // an earlier run's reminder.
    const id = `reminder-${++notificationCentre.lastReminderNumber}`;
    notificationCentre.reminders.set(id, reminder);
    return id;
  },
  cancel: async (id) => void notificationCentre.reminders.delete(id),
};
