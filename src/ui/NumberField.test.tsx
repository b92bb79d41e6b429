/*
 * Types into a number field whose owner keeps the text, then checks the text shown, the number
 * reported and the objection raised.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { NumberField } from './NumberField';

/**
 * Feeds the typed text back as the value, so a field that rewrote it would show.
 */
function Weight({ whole, onNumber }: { whole: boolean; onNumber: (number: number | null) => void }) {
  const [text, setText] = useState('70');
  return (
    <NumberField
      label="Вес"
      whole={whole}
      value={text}
      onChangeText={(typed, number) => {
        setText(typed);
        onNumber(number);
      }}
    />
  );
}

test.each([
  ['72,5', false, 72.5, null],
  ['72.5', false, 72.5, null],
  ['72,', false, 72, null],
  ['', false, null, null],
  [',', false, null, null],
  ['7,2,5', false, null, 'Нужно число'],
  ['10 000', true, 10_000, null],
  ['7,5', true, null, 'Нужно целое число'],
])('"%s" (whole: %s) stays as typed and counts as %s', (typed, whole, number, objection) => {
  const onNumber = jest.fn();
  render(<Weight whole={whole} onNumber={onNumber} />);
  fireEvent.changeText(screen.getByLabelText('Вес'), typed);

  expect(screen.getByLabelText('Вес')).toHaveDisplayValue(typed);
  expect(onNumber).toHaveBeenLastCalledWith(number);
  // With no alert the optional chain gives undefined, which `?? null` turns into the null of the
  // table.
  expect(screen.queryByRole('alert')?.props.children ?? null).toBe(objection);
});
