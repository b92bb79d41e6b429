import { parseTypedNumber } from '@/lib/numbers';
import { TextField, type TextFieldProps } from './TextField';

interface NumberFieldProps extends Omit<TextFieldProps, 'onChangeText'> {
  /** The text as typed: turned into a number and back, "72," would lose its comma under the finger. */
  value: string;
  onChangeText: (text: string, number: number | null) => void;
  whole?: boolean;
}

/** Takes a comma or a point. It objects to a wrong character but never drops one: "7,5" must not become 75. */
export function NumberField({ value, onChangeText, whole, error, ...field }: NumberFieldProps) {
  function read(text: string) {
    const number = parseTypedNumber(text);
    return whole && !Number.isInteger(number) ? null : number;
  }

  const justBegun = /^\s*-?[.,]?\s*$/.test(value);
  const objection = whole ? 'Нужно целое число' : 'Нужно число';
  return (
    <TextField
      inputMode={whole ? 'numeric' : 'decimal'}
      selectTextOnFocus
      value={value}
      onChangeText={(text) => onChangeText(text, read(text))}
      error={error || (justBegun || read(value) !== null ? undefined : objection)}
      {...field}
    />
  );
}
