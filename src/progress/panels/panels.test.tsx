/*
 * Renders the overview, the charts and the week preview, and checks them by what can be read or
 * pressed. Presses on the overview are followed through the shared workspace, whose active panel a
 * small probe prints as text. The measurement signal is tested here as a plain function, without
 * rendering.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Polyline } from 'react-native-svg';
import { ProgressWorkspace, useProgressPanels } from '@/ui/ProgressWorkspace';
import { AppText } from '@/ui/AppText';
import { readHistoryWeeks } from '../records/weeklyHistory';
import { ActualWeekPreview } from './ActualWeekPreview';
import { measurementSignal } from './measurementSignal';
import { MiniLineChart } from './MiniLineChart';
import { ProgressOverview, WeeklyReportButton } from './ProgressOverview';
import { ProgressSparkline } from './ProgressSparkline';

/**
 * Days count up from 3 March 2025, so at most 29 values get a real date.
 */
const series = (...values: number[]) =>
  values.map((value, at) => ({ date: `2025-03-${String(at + 3).padStart(2, '0')}`, value }));

/**
 * Reads the active panel from the workspace context, so it has to be rendered inside
 * ProgressWorkspace.
 */
const OpenPanel = () => <AppText testID="open">{useProgressPanels().active}</AppText>;

test('each part of the overview opens the panel that tells more', () => {
  const onStrength = jest.fn();
  render(
    <ProgressWorkspace>
      <ProgressOverview
        period="Текущая неделя"
        title="План остаётся"
        summary=""
        appliedFrom={null}
        before={null}
        after={{ kcal: 2059.5, protein: null, fat: null, carbs: null }}
        training="Объём тот же"
        weight="81.6 кг"
        waist="— см"
        weightDelta="-2.6 кг · от старта"
        waistDelta="нет тренда"
        waistPoints={[]}
        strengthValue="14.03"
        strengthDetail="Следующий силовой чек-ин"
        strengthHint="Жим лёжа · открыть"
        onStrength={onStrength}
        responseTitle="Ровно"
        responsePercent="72%"
      />
      <WeeklyReportButton badge="ждёт" />
      <OpenPanel />
    </ProgressWorkspace>,
  );
  // Each text is pressed in turn, and the panel open right after it is noted, so the results stand
  // in the order of the texts. "— → 2060" comes from missing old targets and 2059.5 rounded up.
  const opened = [
    'Текущая неделя',
    'ВЫВОД СИСТЕМЫ',
    '— → 2060',
    'Нагрузка',
    '81.6 кг',
    'Нужен следующий замер',
    'Отклик тела 72%',
    'Питание, самочувствие и факты недели →',
    'Фото и замеры · ждёт',
  ].map((text) => {
    fireEvent.press(screen.getByText(text));
    return screen.getByTestId('open').props.children;
  });
  expect(opened).toEqual('history decision decision decision body body response week report'.split(' '));
  // Strength has no panel here: its tile calls the handler it was given.
  fireEvent.press(screen.getByText('14.03'));
  expect(onStrength).toHaveBeenCalledTimes(1);
});

test('a sparkline draws the last sixteen points', () => {
  render(<ProgressSparkline points={series(...Array.from({ length: 20 }, (_, at) => at))} />);
  // The points are one string with a space between the pairs, so splitting it counts them: 16 of
  // the 20 given.
  expect(screen.UNSAFE_getByType(Polyline).props.points.split(' ')).toHaveLength(16);
});

// The spoken label has to carry what the line shows: both ends, their days and the time between, 3
// to 5 March being 2 days. With a single value it says that the line starts at the second.
test.each([
  [series(84.2, 83, 81.6), '81.6 кг', 'Было 84.2 кг 3 марта – стало 81.6 кг 5 марта за 2 дня'],
  [series(84.2), '84.2 кг', '84.2 кг 3 марта – Линия начнётся со второго замера'],
])('a chart can be read without seeing its line', (points, newest, words) => {
  render(<MiniLineChart title="Вес" unit=" кг" points={points} />);
  expect(screen.getAllByText(newest)[0]).toBeVisible();
  expect(screen.getByLabelText(words)).toBeVisible();
});

// The first two rows stand on either side of the threshold: 0.05 is no change, 0.1 is one. The
// others show that mode matters for weight, but not for waist or chest.
test.each([
  ['weight_kg', 'cut', -0.05, 'без изменений'],
  ['weight_kg', 'cut', -0.1, 'снижается'],
  ['weight_kg', 'gain', -0.5, 'следим'],
  ['weight_kg', 'maintain', 0.5, 'больше'],
  ['waist_cm', 'gain', 0.5, 'следим'],
  ['chest_cm', 'cut', 0.5, 'рост'],
  ['hip_cm', 'cut', null, 'без изменений'],
] as const)('%s in the mode "%s" changed by %p: %s', (field, mode, change, label) => {
  expect(measurementSignal(field, mode, change).label).toBe(label);
});

// No day is confirmed although 1985 kcal were recorded, so the week has a food total that must not
// pass for a fact.
test('food that nobody confirmed is no fact of the week, yet can be looked up day by day', () => {
  const [week] = readHistoryWeeks([
    {
      macros: { confirmed_days: 0, actual: { kcal: 1985 }, target: { kcal: 2060 }, percent: { kcal: 94.6 } },
      steps: { days_with_steps: 2, actual: 52300, target: 63000, percent: 83 },
      days: [
        { ymd: '2025-03-10', label: 'Пн', nutrition: { macros: { kcal: 640 }, confirmed_items_count: 3 } },
        { ymd: '2025-03-11', label: 'Вт', nutrition: { macros: { kcal: 0, protein: 0, fat: 0, carbs: 0 } } },
      ],
    },
  ]);
  render(<ActualWeekPreview week={week!} />);
  // Once for each of the four: calories, protein, fat and carbs. Steps don't depend on confirmed
  // food and keep their verdict.
  expect(screen.getAllByText('нет подтверждённой еды')).toHaveLength(4);
  expect(screen.getByText('83% · почти')).toBeVisible();

  // Pressing a nutrient unfolds the days, and the unconfirmed total is then expected beside its
  // target.
  fireEvent.press(screen.getByText('Белки'));
  expect(screen.getByText('1985 ккал / 2060 ккал')).toBeVisible();
  // Tuesday's nutrients are all zero, which must not be shown as a day with 0 kcal eaten.
  expect(screen.queryByText('0 ккал')).toBeNull();
  // A press on the unfolded day folds the list again.
  fireEvent.press(screen.getByText('640 ккал'));
  expect(screen.queryByText('640 ккал')).toBeNull();
});
