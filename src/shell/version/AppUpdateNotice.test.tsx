/*
 * Renders the update notice with made-up policies and plays a member who puts it off, restarts,
 * downloads or has a failing disk. A restart is a second render on the same in-memory disk, so
 * what was put off comes back only through the store.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { JsonRecord } from '@/lib/read';
import { disk } from '@/platform/keyValueStore.memory';
import { otherApps } from '@/platform/links.memory';
import { AppUpdateNotice } from './AppUpdateNotice';
import { getAppVersionClientMeta } from './versionPolicy';

const SOFT = { soft_update: true, min_supported_version: '1.0.0', latest_version: '1.2.0' };

/**
 * The async advance also lets promises resolve, so the stored id has been read and its state
 * update has landed inside act.
 */
const settle = () => act(() => jest.advanceTimersByTimeAsync(1000));

async function startWith(policy: JsonRecord) {
  render(<AppUpdateNotice result={{ ok: true, policy, client: getAppVersionClientMeta() }} />);
  await settle();
}

async function press(name: string) {
  fireEvent.press(screen.getByRole('button', { name }));
  await settle();
}

beforeEach(() => void jest.useFakeTimers());

// The offer put off has the id 'soft:1.0.0:1.2.0:'. A new address is not part of it and changes
// nothing; a version, a message or the mode makes another id.
test.each([
  [{}, false],
  [{ update_url: 'https://velmolab.example/app' }, false],
  [{ latest_version: '1.3.0' }, true],
  [{ min_supported_version: '1.1.0' }, true],
  [{ message: 'Исправили таймер' }, true],
  [{ force_update: true }, true],
])('after "Позже" and a restart, the change %j brings the notice back: %s', async (change, isBack) => {
  await startWith(SOFT);
  await press('Позже');
  await startWith({ ...SOFT, ...change });
  expect(screen.queryByText(/^Версия/) !== null).toBe(isBack);
});

test('a blocking update cannot be put off, and without an address has no button at all', async () => {
  // Exactly the id this offer gets, so the test shows that a blocking notice ignores a stored
  // dismissal.
  disk.entries.set('velmo.app_update_notice.dismissed.v1', 'force:::');
  await startWith({ force_update: true });

  expect(screen.getByText('Нужна новая версия Velmo. Данные сохранятся.')).toBeOnTheScreen();
  expect(screen.queryByText(/Версия/)).toBeNull();
  expect(screen.queryByRole('button')).toBeNull();
});

test('the download opens outside the app, and a phone that cannot open it loses nothing', async () => {
  await startWith({ ...SOFT, update_url: ' market://velmolab ', update_button_label: ' ' });
  await press('Скачать обновление');
  otherApps.canOpen = () => false;
  await press('Скачать обновление');

  // One entry after two presses: the second was refused, and the card is still there to press
  // again.
  expect(otherApps.opened).toEqual(['market://velmolab']);
  expect(screen.getByText('Обновление Velmo')).toBeOnTheScreen();
});

test('with a broken disk the notice is shown and can still be put off', async () => {
  // Rejects reads and writes alike.
  disk.before = () => Promise.reject(new Error('disk is full'));
  await startWith(SOFT);
  await press('Позже');
  expect(screen.queryByText('Обновление Velmo')).toBeNull();
});
