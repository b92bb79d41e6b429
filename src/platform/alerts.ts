import { createSignal } from './signal';

export interface AlertButton {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
}

export interface Alert {
  id: number;
  title: string;
  message: string;
  /** Never empty. */
  buttons: readonly AlertButton[];
}

let queue: readonly Alert[] = [];
let lastId = 0;
const changes = createSignal();

function setQueue(next: readonly Alert[]) {
  queue = next;
  changes.emit();
}

function answer(alert: Alert, button: AlertButton) {
  // The second tap of a double tap finds the alert gone.
  if (!queue.includes(alert)) return;
  setQueue(queue.filter((waiting) => waiting !== alert));
  button.onPress?.();
}

/**
 * Alerts wait in line and are drawn one at a time by the app's alert host. The system's own dialog would do
 * nothing in a browser and would not look like the app on a phone.
 */
export const alerts = {
  show(title: string, message = '', buttons: readonly AlertButton[] = []) {
    // A second tap that was on its way when the question came up would ask it once more.
    const isSame = (waiting: Alert) => waiting.title === title && waiting.message === message;
    if (buttons.length > 1 && queue.some(isSame)) return;
    setQueue([
      ...queue,
      { id: ++lastId, title, message, buttons: buttons.length ? buttons : [{ text: 'Понятно' }] },
    ]);
  },
  current: (): Alert | null => queue[0] ?? null,
  subscribe: changes.listen,
  answer,
  /** Going back means the cancel button, or the only one. A choice without such a way out stays open. */
  dismiss(alert: Alert) {
    const isWayOut = ({ style }: AlertButton) =>
      style === 'cancel' || (alert.buttons.length === 1 && style !== 'destructive');
    const wayOut = alert.buttons.find(isWayOut);
    if (wayOut) answer(alert, wayOut);
  },
  /** Drops every alert unanswered, for when the screens that asked are gone. */
  clear: () => setQueue([]),
};
