/*
 * Drives the role panel against a test service under fake timers, from opening it to the commands
 * that arrive at the service. `openPanel` plays the dashboard's part by holding the coaching
 * record in state, `press` taps a control and lets time run, and `sentActions` reads back what was
 * posted. The service and the signed-in member are made anew before each test. The last test needs
 * no panel and checks only how the first sentence is cut from the terms.
 */
import { Stack } from 'expo-router';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { useState } from 'react';
import { readCoaching, type RoleCommand } from '@/coaching/transport/ownCoaching';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { firstSentence } from './NativeParticipationConsent';
import { NativeRolePanel } from './NativeRolePanel';
import { roleDelivery } from './roleDelivery';

const TERMS = 'POST /coaching/program-terms';

let service: TestService;
let owner: string;

beforeEach(async () => {
  // `pass` moves time by advancing Jest's clock, so it depends on these timers being fake.
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  service = startService();
  setReducedMotion(true);
  owner = (await signIn(service, 'solo')).user_id;
});

/**
 * The async form lets promises settle between timers. A press needs that: confirming reads the
 * slot, sends and then updates the panel, each behind an `await`.
 */
const pass = (durationMs = 2000) => act(() => jest.advanceTimersByTimeAsync(durationMs));

async function press(name: string | RegExp, role = 'button') {
  fireEvent.press(screen.getByRole(role, { name }));
  await pass();
}

/** As the dashboard shows it: the record is read again whenever the panel asks. */
async function openPanel() {
  // Read before rendering, because `useState` in `Host` needs a whole record to start from.
  const first = await readCoaching();
  function Host() {
    const [role, setRole] = useState(first);
    return (
      <NativeRolePanel
        initiallyOpen
        data={role}
        onSaved={setRole}
        onRefresh={() => void readCoaching().then(setRole)}
      />
    );
  }
  renderRouter({ _layout: () => <Stack />, index: Host, '[...elsewhere]': () => null }, { initialUrl: '/' });
  await pass();
}

/**
 * Attempts count even when the request was lost on the way, so a resend shows up as a second
 * entry.
 */
const sentActions = () =>
  service
    .attempts('POST /coaching')
    .map(({ body }) => body as RoleCommand)
    .filter(({ action }) => action);

/**
 * The order matters: the code field and the checkbox exist only once the action is chosen, and the
 * confirm button stays disabled until both are filled.
 */
async function connectWith(code: string) {
  await press('Подключиться к тренеру');
  fireEvent.changeText(screen.getByLabelText('Код тренера'), code);
  await press('Согласен с условиями участия', 'checkbox');
  await press('Подтвердить');
}

test('what another screen has left unanswered is shown first, and never goes out in the place of a new choice', async () => {
  await openPanel();
  const { revision, consent_version } = await readCoaching();
  const other: RoleCommand = {
    request_id: '6f1c0d52-93f4-4f5e-9c1b-0f6f4c1d8a11',
    base_revision: revision,
    action: 'connect',
    consent_version,
    code: 'VELMO-38',
  };
  service.fault('POST /coaching', { lose: 'request' });
  // The panel is already open and has found the slot empty, so it learns of this command only when
  // it confirms one of its own.
  await roleDelivery.deliver(owner, other).catch(() => {});

  await connectWith('VELMO-99');
  // Still one entry: `VELMO-99` was never built into a command, since the waiting one was found
  // first.
  expect(sentActions()).toEqual([other]);
  await press('Проверить то же действие');
  expect(sentActions()).toEqual([other, other]);
  expect(screen.getByRole('button', { name: 'Завершить сопровождение' })).toBeOnTheScreen();
});

test('a code that the service refuses stays to be put right, and goes out as a new command', async () => {
  await openPanel();
  await connectWith('VELMO-00');
  // The draft is forgotten only after a confirmed change, so a refusal leaves it in the field.
  expect(screen.getByLabelText('Код тренера')).toHaveDisplayValue('VELMO-00');
  fireEvent.changeText(screen.getByLabelText('Код тренера'), ' VELMO-38 ');
  await press('Подтвердить');
  expect(screen.getByText('Сохранено.')).toBeOnTheScreen();
  const [refused, taken] = sentActions();
  expect(taken?.request_id).not.toBe(refused?.request_id);
  expect(taken?.code).toBe('VELMO-38');
});

async function accept() {
  await press('Принять новые условия программы');
  await press(/^Я прочитал/, 'checkbox');
  await press(/^Я принимаю/, 'checkbox');
  await press('Принять условия и задание');
}

test('an acceptance whose answer nobody waited for is found at the next opening', async () => {
  await openPanel();
  service.fault(TERMS, { lose: 'answer' });
  await accept();
  await press('Закрыть панель');
  await press('Принять новые условия программы');
  expect(screen.getByText(/^Принято \d/)).toBeOnTheScreen();
  // The second opening learned of the acceptance by reading the terms, not by posting it again.
  expect(service.attempts(TERMS)).toHaveLength(1);
  await press('Закрыть панель');
  expect(screen.getByText('Редакция принята.')).toBeOnTheScreen();
});

test('an edition that was replaced meanwhile has to be read anew', async () => {
  await openPanel();
  await press('Принять новые условия программы');
  await press(/^Я прочитал/, 'checkbox');
  await press(/^Я принимаю/, 'checkbox');
  // Replaced after the boxes were ticked, so the acceptance still names the old version.
  await service.control('POST /__control/coaching/terms', { version: '2026-03' });
  await press('Принять условия и задание');
  expect(screen.getByText(/Редакция условий изменилась/)).toBeOnTheScreen();
  expect(screen.queryByText('Редакция: 2025-01')).toBeNull();
  await press('Закрыть и загрузить заново');
  await press('Принять новые условия программы');
  expect(screen.getByText('Редакция: 2026-03')).toBeOnTheScreen();
  expect(screen.queryByRole('checkbox', { checked: true })).toBeNull();
});

// The dot inside `2.0` doesn't end a sentence, and neither does a line break.
test.each([
  ['Я согласен. И читал.', 'Я согласен.'],
  ['С версии 2.0 нужно согласие! Да', 'С версии 2.0 нужно согласие!'],
  ['Без точки\nВторая строка.', 'Без точки\nВторая строка.'],
])('of the terms %j the first sentence is %j', (text, sentence) => {
  expect(firstSentence(text)).toBe(sentence);
});
