/*
 * Runs the day page through the router against a test service whose plan is replaced by one
 * prepared day. The first test reads the cards, the RIR help and the folding; the second checks
 * which foods can be swapped and where a supplied one leads. Both start from `openPage`, which
 * signs in and alters the plan before rendering, so the page's first request already gets the
 * prepared day.
 */
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { takeAlerts } from '@testing/alerts';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { AppText } from '@/ui/AppText';
import { LegacyPlanDayScreenDisabled } from './LegacyPlanDayScreenDisabled';

const per100 = { kcal: 350, protein: 10, fat: 3, carbs: 70 };
/**
 * `fields` is spread last, so it can override the defaults, as `grams: null` does for the oats.
 */
const food = (id: string, fields: object = {}) => ({ food_id: id, name: id, grams: 100, per100, ...fields });
/**
 * Each food stands for one case: rice is plain, whey is a supplement, bar has a full supply link,
 * and oats has a link without an item and no weight. The dinner has no items, which brings up the
 * empty-meal text.
 */
const DAY = {
  ymd: '2025-03-19',
  day_index: 2,
  meals: [
    {
      title: 'Обед',
      kcal: 650,
      p: 40,
      items: [
        food('rice'),
        food('whey_isolate'),
        food('bar', { supply_link: { program_id: 'programme', item_id: 'bar' } }),
        food('oats', { supply_link: { program_id: 'programme' }, grams: null }),
      ],
    },
    { title: 'Ужин' },
  ],
  workout: {
    intensity: 'Moderate, RIR 2',
    intensity_help: 'Два повторения в запасе',
    blocks: [
      { items: [{ name: 'Присед', sets: 3, reps: '8', restSec: 90 }] },
      { items: [{ name: 'Планка' }] },
    ],
  },
};

async function openPage(query = '') {
  const service = startService();
  await signIn(service);
  service.tamper('GET /plan', (plan) => ({ ...plan, week_plan: [DAY] }), { times: 9 });
  const app = renderRouter(
    { 'day/[day]': LegacyPlanDayScreenDisabled, '(tabs)/supply/[id]': () => <AppText>Программа</AppText> },
    { initialUrl: `/day/0${query}` },
  );
  // Waits for the loaded page, since the tests query it at once.
  await screen.findByText('Питание');
  return app;
}

test('a day shows its food and its workout, and each card folds', async () => {
  await openPage();
  const texts = [
    '2025-03-19',
    'Средняя нагрузка',
    /^650.ккал.• Б.40г$/,
    /^• rice — 100.г$/,
    '• oats',
    'Пока без состава (items[] пустой)',
    '3×8',
    '• Планка',
  ];
  // `getByText` throws when a text is missing or found twice. The dots in the patterns accept any
  // character, so the kind of blank before a unit is left open.
  for (const text of texts) expect(screen.getByText(text)).toBeOnTheScreen();
  fireEvent.press(screen.getByRole('button', { name: 'Что значит RIR' }));
  expect(takeAlerts()).toEqual(['RIR: Два повторения в запасе']);

  fireEvent.press(screen.getByRole('button', { name: /^Тренировка/ }));
  expect(screen.queryByText('• Планка')).toBeNull();
  expect(screen.getByText('• oats')).toBeOnTheScreen();
});

test('supplements stay as they are, what is supplied leads to its programme, and no weight means no swap', async () => {
  const app = await openPage('?section=nutrition');
  const swaps = screen.getAllByRole('button', { name: /^Заменить/ });
  expect(swaps.map((swap) => swap.props['aria-label'] ?? swap.props.accessibilityLabel)).toEqual([
    'Заменить: rice',
    'Заменить: oats',
  ]);
  // The second swap is the oats: its button is offered, but the press ends in the alert and no
  // choice of foods opens.
  fireEvent.press(swaps[1]!);
  expect(takeAlerts()).toEqual([
    'Замена недоступна: У продукта не указаны граммы. Автоматический пересчёт невозможен.',
  ]);
  expect(screen.queryByText('Чем заменить?')).toBeNull();

  await act(async () => fireEvent.press(screen.getByRole('link', { name: /bar/ })));
  expect(app.getPathnameWithParams()).toBe('/supply/programme?from=plan&returnDay=0&returnSection=nutrition');
});
