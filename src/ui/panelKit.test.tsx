/*
 * Renders the goal card and the dial to check their texts, when the card offers a button, and how
 * long the dial's arc is. The last test draws a panel, rail and dial twice and compares the ids of
 * their gradients.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Circle, LinearGradient, RadialGradient } from 'react-native-svg';
import { VmGoalMetricCard } from './VmGoalMetricCard';
import { VmGoalRail } from './VmGoalRail';
import { VmPremiumPanel } from './VmPremiumPanel';
import { VmRhythmDial } from './VmRhythmDial';

const calories = { icon: 'fire', label: 'Калории', color: '#F2E7C9', target: 2000 } as const;

test.each([
  [{ current: 1849.5 }, '1850 / 2000'],
  [{ current: 'abc' }, '0 / 2000'],
  [{ current: 700, valueLabel: '—', targetLabel: '2 000' }, '— / 2 000'],
])('a goal card given %j reads "%s"', (props, text) => {
  render(<VmGoalMetricCard {...calories} {...props} />);
  expect(screen.getByText(text)).toBeVisible();
});

test('a goal card is a button only when it leads somewhere', () => {
  const onPress = jest.fn();
  render(<VmGoalMetricCard {...calories} />);
  expect(screen.queryByRole('button')).toBeNull();

  screen.rerender(<VmGoalMetricCard {...calories} onPress={onPress} />);
  fireEvent.press(screen.getByRole('button', { name: 'Открыть разбор: Калории' }));
  expect(onPress).toHaveBeenCalledTimes(1);
});

test.each([
  [71.6, '72%', 0.716],
  [130, '100%', 1],
  [-5, '0%', 0],
  [NaN, '—', 0],
  [null, '—', 0],
])('a dial given %s shows %s', (percent, text, share) => {
  render(<VmRhythmDial percent={percent} />);
  expect(screen.getByText(text)).toBeVisible();

  const arc = screen.UNSAFE_getAllByType(Circle).find(({ props }) => props.strokeDasharray);
  // The dash offset is the undrawn part of the arc: for 71.6 an offset near 62.45 gives 1 - 62.45
  // / 219.91 = 0.716. A dial that draws no dashed circle counts as a share of 0.
  expect(arc ? 1 - arc.props.strokeDashoffset / 219.91 : 0).toBeCloseTo(share);
});

test('drawings on one screen never share a gradient', () => {
  const card = (
    <VmPremiumPanel>
      <VmGoalRail color="#2FAAFF" current={1} target={2} />
      <VmRhythmDial percent={50} />
    </VmPremiumPanel>
  );
  // The same card twice makes an id fixed inside a component turn up twice, which the Set would
  // collapse. Each getAll query throws when it finds nothing, so the comparison can't pass on an
  // empty list.
  render(
    <>
      {card}
      {card}
    </>,
  );
  const ids = [
    ...screen.UNSAFE_getAllByType(LinearGradient),
    ...screen.UNSAFE_getAllByType(RadialGradient),
  ].map(({ props }) => props.id);
  expect(new Set(ids).size).toBe(ids.length);
});
