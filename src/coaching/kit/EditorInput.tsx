import { TextField, type TextFieldProps } from '@/ui/TextField';

type PassedOn =
  | 'ref'
  | 'labelHidden'
  | 'placeholder'
  | 'hint'
  | 'error'
  | 'autoFocus'
  | 'autoCapitalize'
  | 'autoCorrect'
  | 'enterKeyHint'
  | 'submitBehavior'
  | 'onSubmitEditing';

interface EditorInputProps extends Pick<TextFieldProps, PassedOn> {
  label: string;
  value: string;
  onChange: (text: string) => void;
  maxLength?: number;
  multiline?: boolean;
  /** Only picks the keyboard: the text stays as typed. */
  numeric?: boolean;
  disabled?: boolean;
}

/** A field of the coaching forms. Several side by side stand in an `EditorRow`. */
export function EditorInput({ onChange, maxLength = 160, numeric, disabled, ...field }: EditorInputProps) {
  return (
    <TextField
      onChangeText={onChange}
      maxLength={maxLength}
      inputMode={numeric ? 'decimal' : 'text'}
      selectTextOnFocus={numeric}
      readOnly={disabled}
      {...field}
    />
  );
}
