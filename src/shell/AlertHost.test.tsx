import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { alerts } from '@/platform/alerts';
import { pressBack } from '@/platform/backButton.memory';
import { Sheet } from '@/ui/Sheet';
import { AlertHost } from './AlertHost';

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

beforeEach(() => {
  jest.useFakeTimers();
  alerts.clear();
});

test('alerts take turns, also one raised before the host was drawn', () => {
  const onReset = jest.fn();
  alerts.show('Код отправлен', 'Проверь почту.');
  render(<AlertHost />);
  act(() =>
    alerts.show('Сбросить план?', '', [
      { text: 'Отмена', style: 'cancel' },
      { text: 'Сбросить', style: 'destructive', onPress: onReset },
    ]),
  );
  expect(screen.getByText('Проверь почту.')).toBeOnTheScreen();
  expect(screen.queryByText('Сбросить план?')).toBeNull();

  press('Понятно');
  press('Сбросить');
  act(() => jest.advanceTimersByTime(1000));
  expect(onReset).toHaveBeenCalledTimes(1);
  expect(screen.queryByText('Сбросить план?')).toBeNull();
});

test('going back cancels the alert and leaves the sheet under it open', () => {
  const onCancel = jest.fn();
  const onCloseSheet = jest.fn();
  render(
    <>
      <AlertHost />
      <Sheet open title="Обед" onClose={onCloseSheet} />
    </>,
  );
  act(() =>
    alerts.show('Убрать продукт?', '', [
      { text: 'Убрать' },
      { text: 'Отмена', style: 'cancel', onPress: onCancel },
    ]),
  );

  act(() => void pressBack());
  expect(onCancel).toHaveBeenCalledTimes(1);
  expect(onCloseSheet).not.toHaveBeenCalled();
});
