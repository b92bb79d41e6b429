import { alerts } from '@/platform/alerts';

/** Presses that button of the alert in front. */
export function answerAlert(text: string) {
  const alert = alerts.current();
  const button = alert?.buttons.find((each) => each.text === text);
  if (!alert || !button) throw new Error(`No alert offers «${text}»`);
  alerts.answer(alert, button);
}

/** Closes the waiting alerts, and gives each as "title: message". */
export function takeAlerts(): string[] {
  const alert = alerts.current();
  if (!alert) return [];
  alerts.dismiss(alert);
  return [`${alert.title}: ${alert.message}`, ...takeAlerts()];
}
