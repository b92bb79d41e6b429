import { screen } from 'expo-router/testing-library';
import { openCard, press } from '@/coaching/kit/card.fixture';
import type { ResearchPackage } from '@/coaching/clients/records/researchPackage';
import { startService } from '@testing/startService';
import { CoachingFinanceScreen } from './CoachingFinanceScreen';

test('a history of years opens with its newest packages, and the oldest can be reached', async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  const service = startService();
  service.tamper<ResearchPackage>('GET /coaching/research/current', (body) => {
    const [sent] = body.history;
    body.history = Array.from({ length: 120 }, (_, at) => ({ ...sent!, id: `p${at}`, sequence: 120 - at }));
  });
  await openCard(service, 'trainer', () => <CoachingFinanceScreen />);
  const drawn = () => screen.queryAllByText(/^Пакет \d+ · /).length;

  await press('▸ История пакетов · 120');
  expect(screen.getByText(/^Пакет 120 · /)).toBeOnTheScreen();
  expect(drawn()).toBeLessThan(120);
  await press('Показать ещё');
  await press('Показать ещё');
  expect(drawn()).toBe(120);
  expect(screen.queryByRole('button', { name: 'Показать ещё' })).toBeNull();
});
