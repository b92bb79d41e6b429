import { fireEvent, render, screen } from '@testing-library/react-native';
import { RefreshControl } from 'react-native';
import { Button } from './Button';
import { Screen } from './Screen';

test('a screen can be pulled to refresh and left while its busy button ignores taps', () => {
  const [onRefresh, onBack, onSave] = [jest.fn(), jest.fn(), jest.fn()];
  render(
    <Screen
      title="План"
      onBack={onBack}
      refresh={{ refreshing: false, onRefresh }}
      footer={<Button busy label="Сохранить" onPress={onSave} />}
    />,
  );
  fireEvent(screen.UNSAFE_getByType(RefreshControl), 'refresh');
  fireEvent.press(screen.getByText('Сохранить'));
  fireEvent.press(screen.getByRole('button', { name: 'Назад' }));

  expect(onRefresh).toHaveBeenCalledTimes(1);
  expect(onBack).toHaveBeenCalledTimes(1);
  expect(onSave).not.toHaveBeenCalled();
});
