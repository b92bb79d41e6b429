/*
 * Renders a day through the switch and tells the two panels apart by their headings: only an
 * explicit `premiumPreview: false` gives "ЕДА", while a missing flag counts as on.
 */
import { render, screen } from '@testing-library/react-native';
import { type FoodWindowOptions, renderExpandedFoodPanel } from './renderExpandedFoodPanel';

const day = { ymd: '2026-03-11', meals: [{ title: 'Обед', slot: 'lunch', items: [] }] };

test.each([
  [{}, 'Питание'],
  [{ premiumPreview: true }, 'Питание'],
  [{ premiumPreview: false }, 'ЕДА'],
])('with %j a day is headed "%s"', (preview, heading) => {
  const options = { readOnly: true, mealDishAdviceByKey: {}, parts: {}, ...preview } as FoodWindowOptions;
  render(renderExpandedFoodPanel(day, options));
  expect(screen.getByText(heading)).toBeOnTheScreen();
});
