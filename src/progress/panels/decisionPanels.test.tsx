/*
 * Renders the decision panel and the body response panel from raw records. The records first pass
 * through the readers and describing functions, so the tests cover the path from record to visible
 * text.
 */
import { fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { useState } from 'react';
import { bodyResponseCard } from '../bodyResponse';
import type { DetailMode } from '../progressState';
import { readWeeklyDecision } from '../records/weeklyDecision';
import { readHistoryWeeks } from '../records/weeklyHistory';
import { BodyResponsePanel } from './BodyResponsePanel';
import { describeWeekDecision } from './weekDecision';
import { WeekDecisionPanel } from './WeekDecisionPanel';

test('a touch unfolds one side of the decision, and another folds it', () => {
  // The record doesn't say that targets changed. If it did, describeWeekDecision would drop the
  // explanation for want of a dossier, and there would be no tabs to press.
  const [week] = readHistoryWeeks([
    { strategy: { progress_strategy_explanation: { training_detail_lines: ['Объём тот же'] } } },
  ]);
  // The panel only reports the mode it wants, so this wrapper keeps it between the two presses.
  function Panel() {
    const [mode, setMode] = useState<DetailMode | null>(null);
    const decision = describeWeekDecision(week!, null, null);
    return <WeekDecisionPanel decision={decision} detailMode={mode} setDetailMode={setMode} />;
  }
  renderRouter({ index: Panel });
  const tab = screen.getByRole('radio', { name: 'Тренировки подробно' });
  fireEvent.press(tab);
  expect(screen.getByText('Объём тот же')).toBeVisible();
  fireEvent.press(tab);
  expect(screen.queryByText('Объём тот же')).toBeNull();
});

test("the body's response is judged by its factors, and a factor without facts waits for them", () => {
  // Three states of a factor: a bare score is rounded, 72.4 to "72%"; a label of its own is shown
  // as it stands; with neither, the text says that facts are awaited.
  const factor_cards = [
    { id: 'nutrition', label: 'Питание', score: 72.4 },
    { id: 'training', label: 'Тренировки', score: 50, score_label: '2 из 4' },
    { id: 'recovery', label: 'Сон' },
  ];
  const weeklyDecision = readWeeklyDecision({ body_response_index: { percent: 86, factor_cards } });
  const response = bodyResponseCard({ weeklyDecision, bodyResponseIndex: null, selectedWeek: null });
  renderRouter({ index: () => <BodyResponsePanel period="03-02 - 03-08" response={response} /> });
  for (const text of ['86%', '72%', '2 из 4', 'ждём факты']) expect(screen.getByText(text)).toBeVisible();
});
