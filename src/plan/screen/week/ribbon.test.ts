import { ribbonContentOf } from './ribbonContent';

const LOGIC = { title: 'Тренировки', subtitle: 'Свой подзаголовок', message: 'Своё объяснение' };

test('without a word from the service the ribbon has our own', () => {
  expect(ribbonContentOf({ body_response_index: 'нет' }, LOGIC)).toEqual({
    title: 'Стратегия недели',
    summary: 'Своё объяснение',
    primaryFoodLine: 'Питание держим по фактам недели.',
    primaryTrainingLine: 'Свой подзаголовок',
    responsePercentText: '',
  });
});

test('the short notes go before the brief, and the brief before the explanation', () => {
  const body_response_index = {
    percent: 63.6,
    plan_brief: { title: ' Темп ', body_response: 'Сводка' },
    strategy_names: { week_title: 'Имя', nutrition_title: 'Не режем', training_title: 'Объём' },
    compact_notes: {
      body_response: { text: 'Отклик' },
      nutrition: { text: 'Белок' },
      training: { text: ' ' },
    },
  };
  const next_week_user_explanation = { title: 'Заголовок', summary: 'Итог', training_detail_lines: ['Шаги'] };
  expect(ribbonContentOf({ body_response_index, next_week_user_explanation }, LOGIC)).toEqual({
    title: 'Темп',
    summary: 'Отклик',
    primaryFoodLine: 'Белок',
    primaryTrainingLine: 'Объём',
    responsePercentText: '64%',
  });
});

const explained = (explanation: object) => ({ next_week_user_explanation: explanation });
const indexed = (index: object) => ({ body_response_index: index });

test.each([
  [
    explained({ food_detail_lines: ['Овощи'], details: { food: ['Не режем ужин'] } }),
    { primaryFoodLine: 'Не режем ужин' },
  ],
  [explained({ food_detail_lines: [' ', 'Овощи', 'Вода'] }), { primaryFoodLine: 'Овощи' }],
  [
    indexed({ next_action: 'Взвесься' }),
    { primaryFoodLine: 'Взвесься', primaryTrainingLine: LOGIC.subtitle },
  ],
  [explained({ decision_lines: ['Решение'], preview_lines: ['Взгляд'] }), { primaryTrainingLine: 'Решение' }],
  [explained({ title: '  ', overall_summary: 'Всё', summary: 'Итог' }), { title: '', summary: 'Всё' }],
  [{ orchestrator_policy: { progress_strategy_explanation: { summary: 'Курс' } } }, { summary: 'Курс' }],
  [indexed({ percent: '' }), { responsePercentText: '0%' }],
  [indexed({ percent: null }), { responsePercentText: '' }],
  [indexed({ percent: 'много' }), { responsePercentText: '' }],
])('%j gives %j', (plan, content) => {
  expect(ribbonContentOf(plan, LOGIC)).toMatchObject(content);
});
