import { TextField, type TextFieldProps } from './TextField';
import { useLargeText } from './useLargeText';

/** With large text the magnifier gives its room to the words. */
export function SearchField({ label, ...field }: TextFieldProps) {
  const largeText = useLargeText();
  return (
    <TextField
      label={label}
      labelInside
      icon={largeText ? undefined : 'magnify'}
      returnKeyType="search"
      autoCorrect={false}
      {...field}
    />
  );
}
