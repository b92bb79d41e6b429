/*
 * Carries out the notification calls with expo-notifications. The library is imported inside the
 * calls, and only its type at the top, so `isAvailable` can answer without loading it. Taps reach
 * the app in two ways, through a listener and as the last response, and both pass through `toTap`
 * to get the same shape.
 */
import { isRunningInExpoGo } from 'expo';
import type { NotificationResponse } from 'expo-notifications';
import type { Notifications, NotificationTap } from './notifications.types';

const library = () => import('expo-notifications');

function toTap({ notification: { request } }: NotificationResponse): NotificationTap {
  // The id is the notification request's, so the listener and `getLastTap` report one tap under
  // the same id. Missing data becomes an empty object.
  return { id: request.identifier, data: request.content.data ?? {} };
}

export const notifications: Notifications = {
  isAvailable: () => !isRunningInExpoGo(),
  async requestPermission() {
    const { getPermissionsAsync, requestPermissionsAsync } = await library();
    // The second call, which may show the system's question, is made only when permission is not
    // granted yet.
    return (await getPermissionsAsync()).granted || (await requestPermissionsAsync()).granted;
  },
  getPushToken: async (projectId) => (await (await library()).getExpoPushTokenAsync({ projectId })).data,
  async setChannel({ id, name, vibrationPatternMs }) {
    const { setNotificationChannelAsync, AndroidImportance, AndroidNotificationVisibility } = await library();
    // Naming no sound gives the default one; "default" would be looked for as a file.
    await setNotificationChannelAsync(id, {
      name,
      importance: AndroidImportance.HIGH,
      vibrationPattern: vibrationPatternMs,
      lockscreenVisibility: AndroidNotificationVisibility.PUBLIC,
    });
  },
  async setPresentationRule(isShown) {
    // The library keeps a single handler, so a later rule replaces the earlier one.
    (await library()).setNotificationHandler({
      async handleNotification({ request }) {
        // One answer decides the banner, the list entry and the sound together; the badge is never
        // touched.
        const shown = isShown(request.content.data ?? {});
        return {
          shouldShowBanner: shown,
          shouldShowList: shown,
          shouldPlaySound: shown,
          shouldSetBadge: false,
        };
      },
    });
  },
  async listenToTaps(listener) {
    const { addNotificationResponseReceivedListener } = await library();
    const subscription = addNotificationResponseReceivedListener((response) => listener(toTap(response)));
    return () => subscription.remove();
  },
  async getLastTap() {
    const response = (await library()).getLastNotificationResponse();
    // Without a last response this gives null.
    return response && toTap(response);
  },
  clearLastTap: async () => (await library()).clearLastNotificationResponse(),
  // `time` gathers what is left of the reminder, its weekday, hour and minute, and is spread into
  // the trigger below.
  async scheduleWeekly({ title, body, ...time }) {
    const { scheduleNotificationAsync, SchedulableTriggerInputTypes } = await library();
    return scheduleNotificationAsync({
      content: { title, body, sound: true },
      trigger: { type: SchedulableTriggerInputTypes.WEEKLY, ...time },
    });
  },
  cancel: async (id) => (await library()).cancelScheduledNotificationAsync(id),
};
