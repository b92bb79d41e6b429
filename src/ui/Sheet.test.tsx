import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { useEffect, useState } from 'react';
import { Modal } from 'react-native';
import { pressBack } from '@/platform/backButton.memory';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { AppText } from './AppText';
import { Dialog } from './Dialog';
import { Sheet } from './Sheet';

function MealSheet() {
  const [meal, setMeal] = useState<string | null>('Обед');
  return (
    <Sheet open={meal !== null} title="Приём" onClose={() => setMeal(null)}>
      <AppText>{meal}</AppText>
    </Sheet>
  );
}

function swipe(distance: number, durationMs: number) {
  const { props } = screen.getByTestId('sheet-handle');
  const end = { nativeEvent: { pageY: 300 + distance, timestamp: durationMs } };
  act(() => {
    props.onResponderGrant({ nativeEvent: { pageY: 300, timestamp: 0 } });
    props.onResponderMove(end);
    props.onResponderRelease(end);
  });
}

const pressBeside = () => fireEvent.press(screen.getByTestId('backdrop', { includeHiddenElements: true }));
const pressCross = () => fireEvent.press(screen.getByRole('button', { name: 'Закрыть' }));
const finishMotion = () => act(() => jest.advanceTimersByTime(1000));

beforeEach(() => void jest.useFakeTimers());

test.each([
  ['the cross', pressCross],
  ['a tap beside it', pressBeside],
  ['a slow swipe', () => swipe(150, 900)],
  ['a flick', () => swipe(50, 80)],
  ["the phone's back button", () => fireEvent(screen.UNSAFE_getByType(Modal), 'requestClose')],
  ['Escape', () => act(() => void pressBack())],
])('%s closes a sheet, which keeps its content on the way out', (_, close) => {
  render(<MealSheet />);
  finishMotion();
  close();
  expect(screen.getByText('Обед')).toBeOnTheScreen();

  finishMotion();
  expect(screen.queryByText('Приём')).toBeNull();
  expect(pressBack()).toBe(false);
});

test('the second tap of the double tap that opened a sheet leaves it open', () => {
  render(<MealSheet />);
  act(() => jest.advanceTimersByTime(200));
  pressBeside();
  finishMotion();
  expect(screen.getByText('Обед')).toBeOnTheScreen();
});

test('the second tap of the double tap that answered a question leaves the next one open', () => {
  const onClose = jest.fn();
  const question = (turn: number) => <Dialog open turn={turn} title="" footer={null} onClose={onClose} />;
  render(question(1));
  finishMotion();
  screen.rerender(question(2));
  pressBeside();
  expect(onClose).not.toHaveBeenCalled();
});

test('a sheet that a late answer opens waits on its own screen', () => {
  function Stock() {
    const [isOpen, setOpen] = useState(false);
    useEffect(() => void setTimeout(() => setOpen(true), 500), []);
    return <Sheet open={isOpen} title="Запас" onClose={() => setOpen(false)} />;
  }
  renderRouter({ _layout: () => <Stack />, index: Stock, plan: () => null });
  act(() => router.push('/plan'));
  finishMotion();
  expect(screen.queryByText('Запас')).toBeNull();
  expect(pressBack()).toBe(false);

  act(() => router.back());
  expect(screen.getByText('Запас')).toBeOnTheScreen();
});

test('a hesitant or an upward swipe leaves the sheet open', () => {
  render(<MealSheet />);
  swipe(50, 900);
  swipe(-200, 80);
  finishMotion();
  expect(screen.getByText('Обед')).toBeOnTheScreen();
});

test('a sheet opened again on its way out stays', () => {
  const sheet = (open: boolean) => <Sheet open={open} title="Приём" onClose={jest.fn()} />;
  render(sheet(true));
  finishMotion();
  screen.rerender(sheet(false));
  screen.rerender(sheet(true));
  finishMotion();
  expect(screen.getByText('Приём')).toBeOnTheScreen();
});

test('with reduced motion a sheet is gone at once', () => {
  setReducedMotion(true);
  render(<MealSheet />);
  pressCross();
  expect(screen.queryByText('Приём')).toBeNull();
});
