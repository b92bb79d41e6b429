/*
 * Renders the whole tank and checks its texts, spoken names and colours, and the shapes in its
 * first row. The helpers find those shapes by element type and order, so they depend on the order
 * in which PulseChart draws them.
 */
import { render, screen } from '@testing-library/react-native';
import { Circle, Path } from 'react-native-svg';
import { tones } from '../theme';
import { DayMacroTank } from './DayMacroTank';
import { PulseChart } from './PulseChart';

const firstChart = () => screen.UNSAFE_getAllByType(PulseChart)[0];
/**
 * The chart's first Path is the grid and its second the track, hence the index 1.
 */
const firstTrack = (): string => firstChart()?.findAllByType(Path)[1]?.props.d;
/** A bead is three circles; the marker and the end dot are always there. */
const hasBead = () => firstChart()?.findAllByType(Circle).length === 5;

// A preview is the day's total and can't pull it below what is confirmed: 400 against 900 reads
// 900 and has no bead. 2200 of 2000 is exactly 110 % and still a plain percent, while 2220 is 111
// % and reads as the excess, +11%.
test.each([
  [500, '1234,56', '62%', true, 'Калории: 1234,6 из 2000 ккал, 62%, подтверждено 500 ккал'],
  [900, 400, '45%', false, 'Калории: 900 из 2000 ккал, 45%'],
  [2100, undefined, '105%', false, 'Калории: 2100 из 2000 ккал, 105%'],
  [2200, 2200, '110%', false, 'Калории: 2200 из 2000 ккал, 110%'],
  [1000, 2220, '+11%', true, 'Калории: 2220 из 2000 ккал, выше цели на 11%, подтверждено 1000 ккал'],
])('%d kcal confirmed and %s previewed of 2000 read "%s"', (confirmed, preview, badge, bead, spoken) => {
  render(
    <DayMacroTank
      confirmedTotals={{ kcal: confirmed }}
      previewTotals={{ kcal: preview }}
      targets={{ kcal: 2000 }}
    />,
  );
  // A partial match, since the row's text also holds its label and figures.
  expect(screen.getByRole('progressbar', { name: spoken })).toHaveTextContent(badge, { exact: false });
  expect(hasBead()).toBe(bead);
});

test('a row past its goal turns red and flat', () => {
  render(<DayMacroTank confirmedTotals={{ kcal: 2220 }} targets={{ kcal: 2000 }} />);
  expect(screen.getByText('2220')).toHaveStyle({ color: tones.danger });
  expect(firstTrack()).toMatch(/^M0 21(L[\d.]+ 21)+$/);
});

// A target that can't be read counts as none, so the row shows a dash for it and 0%.
test('a row without a target has no percent and is never over', () => {
  render(<DayMacroTank confirmedTotals={{ kcal: 900 }} targets={{ kcal: 'abc' }} />);
  expect(screen.getByRole('progressbar', { name: 'Калории: 900 ккал, цели нет' })).toHaveTextContent(
    'Ккал900/ - ккал0%',
  );
  expect(screen.queryByText(/норма/)).toBeNull();
});

// The preview alone would meet the target exactly, so this proves that unknown confirmed totals
// take precedence: there is neither a percent nor a norm label.
test('a day that is unknown shows dashes, not the one meal as if it were all', () => {
  render(<DayMacroTank confirmedTotals={null} previewTotals={{ kcal: 2000 }} targets={{ kcal: 2000 }} />);
  expect(screen.getByRole('progressbar', { name: 'Калории: пока неизвестно' })).toHaveTextContent(
    'Ккал—/ 2000 ккал',
  );
  expect(screen.queryByText(/норма/)).toBeNull();
});

// The limits themselves belong to the norm: 2200 is 10 % above its target and 90 is 10 % below.
// Fat has no target here and is ignored. A tolerance of 80 is cut to 50 and -5 is raised to 0.
// Leaving it undefined means 10, but null doesn't: with it, 2001 of 2000 already misses.
test.each([
  [{ kcal: 2200, protein: 90, fat: 500 }, undefined, '±10%: норма'],
  [{ kcal: 2000, protein: 89 }, undefined, undefined],
  [{ kcal: 1000, protein: 100 }, 80, '±50%: норма'],
  [{ kcal: 2000, protein: 102 }, '2,5', '±2,5%: норма'],
  [{ kcal: 2000, protein: 100 }, -5, '±0%: норма'],
  [{ kcal: 2001, protein: 100 }, null, undefined],
])('%j with a tolerance of %s gives the label %s', (totals, tolerance, label) => {
  render(
    <DayMacroTank
      confirmedTotals={totals}
      targets={{ kcal: 2000, protein: 100 }}
      tolerancePercent={tolerance}
    />,
  );
  // Without a label the query gives null and this reads undefined, so one assertion covers both
  // outcomes.
  expect(screen.queryByText(/норма/)?.props.children).toBe(label);
});

// An empty contextLabel falls through to the mode, and a missing mode reads as a forecast.
test.each([
  [{ contextLabel: 'Обед: если подтвердить', mode: 'actual' }, 'Обед: если подтвердить'],
  [{ contextLabel: '', mode: 'actual' }, 'Подтверждено за день'],
  [{}, 'Если подтвердить текущий приём'],
] as const)('given %j the header is "%s"', (props, header) => {
  render(<DayMacroTank targets={{}} {...props} />);
  expect(screen.getByText(header)).toBeVisible();
});

test('with a seed of its own a line keeps its shape while the figures change', () => {
  // Each call renders another tank, and screen then refers to the latest one.
  const trackAt = (kcal: number, shapeSeed?: string) => {
    render(<DayMacroTank previewTotals={{ kcal }} targets={{ kcal: 2000 }} shapeSeed={shapeSeed} />);
    return firstTrack();
  };
  expect(trackAt(500, 'day:2026-03-11')).toBe(trackAt(900, 'day:2026-03-11'));
  expect(trackAt(500)).not.toBe(trackAt(900));
});
