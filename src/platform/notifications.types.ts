/** What the sender put into a notice. */
export type NoticeData = Record<string, unknown>;

export interface NotificationTap {
  /** The same for every report of one tap. */
  id: string;
  data: NoticeData;
}

/** Every channel is of high importance, plays the default sound and shows in full on the lock screen. */
export interface NotificationChannel {
  id: string;
  name: string;
  vibrationPatternMs: number[];
}

export interface WeeklyReminder {
  title: string;
  body: string;
  /** From 1 for Sunday to 7 for Saturday. */
  weekday: number;
  hour: number;
  minute: number;
}

/** Push notices and local reminders. Where they are not available, nothing is allowed and nothing is tapped. */
export interface Notifications {
  isAvailable(): boolean;
  /** Asks the member unless notices are allowed already; tells whether they are now. */
  requestPermission(): Promise<boolean>;
  /** The device's token with Expo's push service. */
  getPushToken(projectId: string): Promise<string>;
  /** Creates the channel or brings it up to date. */
  setChannel(channel: NotificationChannel): Promise<void>;
  /** Decides for each notice that reaches the running app whether it gets a banner, a list entry and a sound. */
  setPresentationRule(isShown: (data: NoticeData) => boolean): Promise<void>;
  /** Resolves, with the way to stop, once the listener is in place. */
  listenToTaps(listener: (tap: NotificationTap) => void): Promise<() => void>;
  /** The latest tap until it is cleared: after a start, the one that opened the app. */
  getLastTap(): Promise<NotificationTap | null>;
  clearLastTap(): Promise<void>;
  /** Gives the id by which to cancel it. */
  scheduleWeekly(reminder: WeeklyReminder): Promise<string>;
  cancel(id: string): Promise<void>;
}
