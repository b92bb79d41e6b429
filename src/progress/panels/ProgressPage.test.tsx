/*
 * Renders the whole progress page from a small payload and checks what a member sees in each phase
 * of loading. `show` runs the real `readProgressPayload` and `deriveProgress` chain, so these
 * tests cover the derivation of the state together with the drawing. Only the picked week is live
 * state; the other callbacks are mocks.
 */
import { fireEvent, renderRouter, screen, within } from 'expo-router/testing-library';
import { useState } from 'react';
import { localToday } from '@/lib/localDay';
import { disk } from '@/platform/keyValueStore.memory';
import { readProgressPayload } from '../progressPayload';
import { deriveProgress, type ProgressPhase } from '../progressState';
import { ProgressPage } from './ProgressPage';

/**
 * The two weights are told apart on purpose. 83 is the newest in the series, while 84.2 is also
 * the measurement of the earlier week, so the figure on screen shows which week is in force. The
 * current week has no measurements of its own.
 */
const loaded = readProgressPayload({
  userId: 'u1',
  goal: 'похудение',
  series: {
    weight_kg: [
      { date: '2025-03-09', value: 84.2 },
      { date: '2025-03-16', value: 83 },
    ],
  },
  weeklyHistory: [
    { week_key: '2025-03-10', is_current: true, macros: { confirmed_days: 5 } },
    { week_key: '2025-03-03', label: '3–9 марта', measurements: { current: { weight_kg: 84.2 } } },
  ],
  weeklyDossiers: [{ source_week_key: '2025-03-03', headline: 'Калории ниже' }],
});

/**
 * The mark of the introduction is put on the disk before rendering; otherwise its dialog would
 * open over the page.
 */
function show(phase: ProgressPhase, held = loaded) {
  disk.entries.set('dorvak.progress_intro_seen.v1', '1');
  const onRetry = jest.fn();
  function Page() {
    // Held in state so that a pick in the history panel derives the page anew, as it would with a
    // real store. The empty key stands for no pick.
    const [selectedWeekKey, pickWeek] = useState('');
    const edits = { typedMeasurements: null, chosenTrainingDays: null, selectedWeekKey, detailMode: null };
    return (
      <ProgressPage
        state={deriveProgress({ ...edits, phase, refreshing: false, todayYmd: localToday(), loaded: held })}
        onRefresh={jest.fn()}
        onRetry={onRetry}
        onPickWeek={pickWeek}
        setDetailMode={jest.fn()}
        reportBadge="ждёт"
        reportStatus=""
      >
        {null}
      </ProgressPage>
    );
  }
  renderRouter({ index: Page });
  return { onRetry };
}

test('another week is picked for everything but the charts', () => {
  // No week is picked yet, so the weight shown is the newest of the series.
  show({ kind: 'idle' });
  expect(screen.getByText('83.0 кг')).toBeVisible();

  // Picking happens in the history panel, which stays open afterwards and is closed by its own
  // button.
  fireEvent.press(screen.getByText('Текущая неделя'));
  fireEvent.press(screen.getByRole('radio', { name: /3–9 марта/ }));
  fireEvent.press(screen.getByRole('button', { name: 'Закрыть панель' }));
  expect(screen.getByText('84.2 кг')).toBeVisible();

  // The headline of the earlier week's dossier is now the title of the decision card, and pressing
  // it opens the decision panel. The panel is found by its title as an accessible label.
  fireEvent.press(screen.getByText('Калории ниже'));
  expect(within(screen.getByLabelText('Решение системы')).getByText('Применено к плану')).toBeVisible();
  fireEvent.press(screen.getAllByRole('button', { name: 'Закрыть панель' }).at(-1)!);

  // The tile shows 84.2 for the picked week, yet the chart in the panel still ends with 83.0 on 16
  // March: the series is not cut off at that week.
  fireEvent.press(screen.getByText('84.2 кг'));
  expect(screen.getByLabelText(/стало 83.0 кг 16 марта/)).toBeVisible();
});

test('a failed load is told above the figures, or in their place when there are none', () => {
  // The same failure is shown twice, first over loaded figures and then with none, so that only
  // the payload makes the difference.
  const failed = { kind: 'failed', text: 'series HTTP 500' } as const;
  const { onRetry } = show(failed);
  expect(screen.getByText('83.0 кг')).toBeVisible();
  fireEvent.press(screen.getByText('Повторить'));
  expect(onRetry).toHaveBeenCalledTimes(1);

  // The first page has to go before the second is rendered, or the queries could match both.
  screen.unmount();
  show(failed, readProgressPayload(null));
  expect(screen.getByText('series HTTP 500')).toBeVisible();
  expect(screen.queryByText('Изменения тела')).toBeNull();
});

test('until the first weeks arrive, the newest figures show and nothing is said of a decision', () => {
  show({ kind: 'loading' }, { ...loaded, weeklyHistory: [] });
  expect(screen.getByText('83.0 кг')).toBeVisible();
  expect(screen.getByText('Загрузка…')).toBeVisible();
  expect(screen.queryByText(/нет сохранённого решения/)).toBeNull();
});

test('signed out, the overview is empty and its panels still open', () => {
  // A null payload carries no user id, so this also checks that being signed out is enough for the
  // overview and its footer button to appear.
  show({ kind: 'signed_out' }, readProgressPayload(null));
  fireEvent.press(screen.getByRole('button', { name: 'Фото и замеры · ждёт' }));
  fireEvent.press(screen.getByText('Питание, самочувствие и факты недели →'));
  expect(screen.getByLabelText('Факты недели')).toBeVisible();
});
