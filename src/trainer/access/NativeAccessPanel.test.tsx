/*
 * Drives the access panel against a test service through an unanswered save, a refused one and a
 * command found under the older storage key. The checks look both at what the member sees and at
 * the exact bodies sent, since a repeated save must be the same command.
 */
import { screen } from 'expo-router/testing-library';
import { leaveAndReturn, openCard, press } from '@/coaching/kit/card.fixture';
import { keyValueStore } from '@/platform/keyValueStore';
import { startService, type TestService } from '@testing/startService';
import { NativeAccessPanel } from './NativeAccessPanel';

const CONSENT = 'POST /coaching/data-consent';
const SAVE = 'Сохранить разрешения';

let service: TestService;

beforeEach(() => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  service = startService();
});

const open = () => openCard(service, 'ward', (userId) => <NativeAccessPanel owner={userId} />);
const box = (name: string) => screen.getByRole('checkbox', { name });
const sent = () => service.requests(CONSENT).map(({ body }) => body as Record<string, unknown>);

test('access that is taken away without an answer waits, locked, and is taken away once', async () => {
  await open();
  await press(/^Доступ тренеру/);
  // Nothing has been ticked or unticked yet, so there is nothing to save.
  expect(screen.getByRole('button', { name: SAVE })).toBeDisabled();
  await press('Тренировки', 'checkbox');
  await leaveAndReturn();
  // The unsaved tick survives leaving the screen.
  expect(box('Тренировки')).not.toBeChecked();
  // The command goes out but its answer is lost, so the panel can't know whether it was applied.
  service.fault(CONSENT, { lose: 'answer' });
  await press(SAVE);
  screen.unmount();

  await open();
  await press(/^Доступ тренеру/);
  expect(box('Тренировки')).not.toBeChecked();
  // The boxes stay locked while the command waits, so the choice can't drift from what was sent.
  expect(box('Тренировки')).toBeDisabled();
  // Reads fail from here on, so the new summary has to come from the answer to the repeated
  // command.
  service.fault('GET /coaching/data-consent', { status: 503, times: 9 });
  await press('Проверить сохранение');
  expect(screen.getByText('Разрешения сохранены.')).toBeOnTheScreen();
  expect(screen.getByText(/Тренировки — · Телефон ✓/)).toBeOnTheScreen();
  // Both bodies are equal, request_id included: the second is a repeat, not a new command.
  expect(sent()).toEqual([sent()[0], sent()[0]]);
  expect(sent()[0]?.scopes).not.toContain('training.read');
});

test('a refused change gives way to what holds now, under the reason', async () => {
  await open();
  await press(/^Доступ тренеру/);
  await press('Питание', 'checkbox');
  // Changes the consent behind the panel's back, so the command built on the earlier revision is
  // refused.
  await service.control('POST /__control/coaching/consent', { ward: 'ward', scopes: ['contact.read'] });
  await press(SAVE);
  expect(screen.getByText(/^Данные изменились/)).toBeOnTheScreen();
  expect(box('Телефон')).toBeChecked();
  expect(box('Замеры')).not.toBeChecked();

  await press('Телефон', 'checkbox');
  await press(SAVE);
  // «Телефон» was the only scope left; unticking it empties the list, which makes the action a
  // revoke.
  expect(sent()[1]).toMatchObject({ action: 'revoke', scopes: [] });
});

test('a command left by an earlier version is sent as it is', async () => {
  const { link, revision } = (await service.call('ward', 'GET /coaching/data-consent')).body;
  const older = {
    request_id: '3f2b8c1e-52a7-4d0e-9a51-0c9d5be0c001',
    link_id: link.link_id,
    base_revision: revision,
    action: 'grant',
    scopes: ['contact.read'],
    document_version: 'coaching_data_access_v1',
  };
  const key = `coaching.profile-consent.${service.member('ward').userId}`;
  await keyValueStore.set(key, JSON.stringify(older));
  await open();
  await press(/^Доступ тренеру/);
  await press('Проверить сохранение');
  // Nothing is rebuilt on the way: the request_id and document_version are those that were stored.
  expect(sent()).toEqual([older]);
  expect(await keyValueStore.get(key)).toBeNull();
});
