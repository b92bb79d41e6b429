/*
 * Guards how the ribbon's handle answers a touch, which cannot be seen in what it renders.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { StrategyRibbon } from './StrategyRibbon';

const CONTENT = {
  title: 'Неделя набора',
  summary: '',
  responsePercentText: '',
  primaryFoodLine: 'Калории не режем',
  primaryTrainingLine: 'Три тренировки',
};

test('a finger on the ribbon keeps Android from scrolling the page instead', () => {
  render(<StrategyRibbon content={CONTENT} />);
  const touch = { persist() {}, nativeEvent: { pageX: 0, pageY: 0 } };
  // fireEvent returns what the handler returned, and true from the grant is what blocks native
  // scrolling.
  const holdsTheScroll: unknown = fireEvent(screen.getByRole('button'), 'responderGrant', touch);
  expect(holdsTheScroll).toBe(true);
});
