/*
 * Pins down the wording built from a loosely typed analysis reply: the whole text with its line
 * breaks, the fallbacks for absent figures, and the cases in which a range or a second opinion is
 * left out.
 */
import { analysisResultText, calibrationObserverText, formatBodyfatRange } from './analysisResult';

test('an estimate is told with its doubts, two warnings at most and the advice', () => {
  const info = {
    bodyfat_range: { low: 18, high: '22.25' },
    confidence: 0.834,
    state: 'норма',
    quality_warnings: ['Темно', '', 'Далеко', 'Обрезано'],
    calibration_observer: {
      observer_only: true,
      risk: { underestimate: 'medium' },
      suggested_observer_range: { low: 20, high: 24 },
    },
    calibration_recommended: true,
    recommendation: 'Повтори через две недели.',
  };
  // The bound "22.25" arrives as text and is still rounded to 22.3. The blank warning is dropped
  // before the cut to two, so "Далеко" is kept and "Обрезано" is not.
  expect(analysisResultText({ info })).toBe(`Жир по данным AI: 18.0–22.3%
Уверенность: 83%
Состояние: норма

Темно
Далеко

Калибровка: есть риск занижения. Осторожный диапазон: 20.0–24.0%.
Это наблюдение, основной процент пока не заменяем.

Для точности добавьте InBody/DEXA-калибровку.

Повтори через две недели.`);
});

// A null confidence becomes 0%, while an absent one loses its line. A displayed 0 wins over the
// combined 20, and half a range gives way to 21.5.
test.each([
  [{}, 'Жир по данным AI: —%\nСостояние: —\n\n\n'],
  [
    { display_bodyfat_percent: 0, combined_fat_percent: 20, confidence: null },
    'Жир по данным AI: 0%\nУверенность: 0%\nСостояние: —\n\n\n',
  ],
  [{ bodyfat_range: { low: 18 }, combined_fat_percent: 21.5 }, 'Жир по данным AI: 21.5%\nСостояние: —\n\n\n'],
])('of %j only what is there is told', (info, text) => {
  expect(analysisResultText({ info })).toBe(text);
});

test('a range needs both bounds, and a second opinion must be worth hearing', () => {
  expect(formatBodyfatRange({ low: 18, high: 'много' })).toBeUndefined();
  expect(calibrationObserverText({ observer_only: 'true', risk: { underestimate: 'high' } })).toBe('');
  expect(calibrationObserverText({ observer_only: true, risk: { underestimate: 'low' } })).toBe('');
});
