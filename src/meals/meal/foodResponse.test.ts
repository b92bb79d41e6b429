/*
 * Feeds raw service responses to the reader and checks just the fields that each row names.
 */
import { readFoodResponse } from './foodResponse';

// "constructor" must not match an inherited object property. Of the six codes, two share a label,
// "new" has none, and the limit of three cuts off the last.
test.each([
  [{ response_class: ' RISKY ' }, { label: 'рискованный' }],
  [
    { response_class: 'constructor', final_response_index: 95 },
    { label: 'неизвестно', indexText: '95/100' },
  ],
  [{ final_response_index: '64,3' }, { indexText: '64,3/100' }],
  [{ final_response_index: 0 }, { indexText: '—' }],
  [
    {
      reason_codes: [
        'liquid_carb',
        'meal_has_liquid_carb',
        'new',
        'oil_matrix',
        'sauce_matrix',
        'legume_matrix',
      ],
    },
    { reasons: ['жидкие углеводы', 'масло', 'соус'] },
  ],
  [{ user_explanation: 'Около 2.5 г.  Сытно!\nТретье. Четвёртое.' }, { shortText: 'Около 2.5 г. Сытно!' }],
  [
    { user_explanation: ' ', reason_codes: 'sugar' },
    { shortText: expect.stringMatching(/^Калории/), reasons: [] },
  ],
])('the response %j reads as %j', (response, shown) =>
  expect(readFoodResponse(response)).toMatchObject(shown),
);
