/*
 * Answers for a browser, where permission is refused and no tap arrives. Setup calls resolve
 * without effect, but a push token or a reminder id can't be given, so those calls reject.
 */
import type { Notifications } from './notifications.types';

const nothing = async () => {};
const absent = () => Promise.reject(new Error('A browser has no notifications'));

export const notifications: Notifications = {
  isAvailable: () => false,
  requestPermission: async () => false,
  getPushToken: absent,
  setChannel: nothing,
  setPresentationRule: nothing,
  listenToTaps: async () => () => {},
  getLastTap: async () => null,
  clearLastTap: nothing,
  scheduleWeekly: absent,
  cancel: nothing,
};
