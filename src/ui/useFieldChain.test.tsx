/*
 * Renders a form whose chain names three fields but draws only two, then submits each field in
 * turn to check where the focus goes and when `onDone` runs.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { TextInput } from 'react-native';
import { TextField } from './TextField';
import { useFieldChain } from './useFieldChain';

function Form({ onDone }: { onDone: () => void }) {
  // 'brand' is never drawn, so it has no input in the chain's map, and the search from 'name'
  // passes over it to 'grams'.
  const field = useFieldChain(['name', 'brand', 'grams'], onDone);
  return (
    <>
      <TextField label="Название" labelInside value="Творог" {...field('name')} />
      <TextField label="Граммы" labelInside value="" {...field('grams')} />
    </>
  );
}

test('"next" skips a field that is not shown, "done" sends the form, and a filled field keeps its label', () => {
  const onDone = jest.fn();
  render(<Form onDone={onDone} />);
  const focus = jest.spyOn(TextInput.prototype, 'focus');

  fireEvent(screen.getByLabelText('Название'), 'submitEditing');
  // The array must match in length too, so this also proves that `focus` was called just once.
  expect(focus.mock.contexts).toMatchObject([{ props: { 'aria-label': 'Граммы', enterKeyHint: 'done' } }]);
  expect(onDone).not.toHaveBeenCalled();

  fireEvent(screen.getByPlaceholderText('Граммы'), 'submitEditing');
  expect(onDone).toHaveBeenCalledTimes(1);
  expect(screen.getByText('Название', { includeHiddenElements: true })).toBeOnTheScreen();
});
