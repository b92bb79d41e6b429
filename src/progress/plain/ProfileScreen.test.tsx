/*
 * Renders the screen through the router against a test service and checks what the member reads,
 * both on the page and in alerts.
 */
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { notificationCentre } from '@/platform/notifications.memory';
import { takeAlerts } from '@testing/alerts';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { ProfileScreen } from './ProfileScreen';

let service: TestService;
beforeEach(async () => {
  service = startService();
  await signIn(service);
});

const show = () => renderRouter({ index: ProfileScreen });

test('the last analysis is shown, and only a reminder that was set is reported as set', async () => {
  show();
  await screen.findByText('Профиль: usr_solo');
  expect(screen.getByText('Рост: 180 см')).toBeOnTheScreen();

  // The handler is asynchronous, so the press is wrapped in an awaited `act`; the alerts are
  // collected once it has settled.
  async function remind() {
    await act(async () => fireEvent.press(screen.getByRole('button', { name: /Напомнить через неделю/i })));
    return takeAlerts();
  }
  // One successful press leaves two reminders in the notification centre. With notifications then
  // disallowed, the same button must report an error instead of success.
  expect(await remind()).toEqual([expect.stringMatching(/^✅ Напоминание установлено/)]);
  expect(notificationCentre.reminders.size).toBe(2);
  notificationCentre.allowed = false;
  expect(await remind()).toEqual([expect.stringMatching(/^Ошибка: Разреши уведомления/)]);
});

// The failed load has two effects: a lasting line on the page and an alert with the status.
test('a member without an analysis learns so', async () => {
  service.fault('GET /user/usr_solo/last', { status: 404 });
  show();
  await screen.findByText('Нет данных для отображения');
  expect(takeAlerts()).toEqual(['Ошибка: Ошибка 404']);
});
