/*
 * Renders the advice panel with hand-made service answers and checks what the member reads and
 * which callback a press reaches. A shared helper mounts the panel and returns its mock callbacks,
 * so a test can also assert that a callback was left alone.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import type { JsonRecord } from '@/lib/read';
import { MealDishAdvicePanel } from './MealDishAdvicePanel';

/**
 * Enough for the apply button to appear. The second test adds a single blocker to it, and that
 * alone must take the button away.
 */
const READY = {
  status: 'patch_contract_ready_shadow',
  patch_id: 'dish_1',
  expected_before: { fingerprint: '8c1f' },
};

function show(advice: JsonRecord, contract: JsonRecord | null = null) {
  const calls = { onOpenRecipe: jest.fn(), onDismiss: jest.fn(), onApplyRecipePatch: jest.fn() };
  const state = { loading: false, error: null, signature: '', advice };
  render(
    <MealDishAdvicePanel
      {...calls}
      advice={state}
      contract={contract}
      isApplying={false}
      isApplied={false}
    />,
  );
  return calls;
}
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

test('shows three lines of each kind, whether the service sends texts or records', () => {
  // Texts and records are mixed on purpose, and the record without a name falls back to its id.
  // The fourth entry must not be shown.
  const cook_separately = ['Яблоко', { id: 'kefir' }, { name: 'Творог' }, 'Хлеб'];
  const candidate = { recipe_id: 'r1', name: 'Плов', cook_separately };
  const calls = show({ compatibility: { status: 'MIXED', score: 0.82 }, candidates: [candidate] }, READY);

  for (const text of ['Нужна аккуратная сборка', 'Плов', '82%', '• Яблоко', '• kefir', '• Творог'])
    expect(screen.getByText(text)).toBeOnTheScreen();
  expect(screen.queryByText(/Хлеб|Что можно заменить|Следующий шаг/)).toBeNull();

  press('Открыть рецепт');
  expect(calls.onOpenRecipe).toHaveBeenCalledWith(candidate);
  press('Применить блюдо в план');
  expect(calls.onApplyRecipePatch).toHaveBeenCalledWith(READY);
  // The dismiss area fills the whole panel, so presses on the inner buttons must not reach it.
  expect(calls.onDismiss).not.toHaveBeenCalled();
  press('Скрыть совет');
  expect(calls.onDismiss).toHaveBeenCalled();
});

test('offers nothing that is not ready, and no score that is not known', () => {
  // A score of 82 reads as 82%, just as 0.82 does above. Without a recipe id the button gets its
  // other label.
  show(
    { selected_candidate: { title: 'Плов', score: 82 } },
    { ...READY, apply_gate: { blockers: ['eaten'] } },
  );
  expect(screen.getByText('82%')).toBeOnTheScreen();
  expect(screen.getByRole('button', { name: 'Разобрать блюдо' })).toBeOnTheScreen();
  expect(screen.queryByText('Применить блюдо в план')).toBeNull();

  screen.unmount();
  show({ next_action: 'show_separate_cooking_advice' });
  expect(screen.queryByText(/%/)).toBeNull();
  expect(screen.queryByText('Разобрать блюдо')).toBeNull();
  expect(screen.getByText('Следующий шаг: лучше оставить как отдельные продукты')).toBeOnTheScreen();
});
