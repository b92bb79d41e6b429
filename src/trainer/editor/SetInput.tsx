/*
 * Draws one numeric cell and shows whether it is read-only, wrong or focused. Only the focus is
 * its own state; the value comes from the parent among the other props, which are spread last and
 * so override defaults such as `inputMode`.
 */
import { type Ref, useState } from 'react';
import { StyleSheet, TextInput, type TextInputProps, type TextStyle } from 'react-native';
import { selectOnFocus } from '@/platform/selectOnFocus';
import { useScaledText } from '@/ui/textScale';
import { lines, radius, space, surfaces, tones, TOUCH_SIZE, withOpacity } from '@/ui/theme';

/**
 * `style` is not accepted: spread last, it would replace the whole computed look.
 */
interface SetInputProps extends Omit<TextInputProps, 'style'> {
  isWrong: boolean;
  width: TextStyle | undefined;
  ref?: Ref<TextInput>;
}

/** A cell for a number. A workout holds hundreds of them, so each is one view where a `TextField` is four. */
export function SetInput({ isWrong, width, onBlur, ...input }: SetInputProps) {
  const [focused, setFocused] = useState(false);
  // Later styles win. A wrong cell in focus keeps the danger background but takes the accent
  // border, because `focused` sets no background.
  const style = useScaledText([
    styles.input,
    width,
    input.readOnly && styles.readOnly,
    isWrong && styles.wrong,
    focused && styles.focused,
  ]);
  return (
    <TextInput
      inputMode="decimal"
      placeholderTextColor={tones.muted}
      cursorColor={tones.accent}
      selectionColor={withOpacity(tones.accent, 0.4)}
      {...selectOnFocus({ focused, onFocus: () => setFocused(true) })}
      onBlur={(event) => {
        // `onBlur` is taken out of the props for this line. Left in the spread below, the parent's
        // handler would replace this one and the cell would stay marked as focused.
        setFocused(false);
        onBlur?.(event);
      }}
      style={style}
      {...input}
    />
  );
}

const styles = StyleSheet.create({
  // To be read from a bench. A narrow phone's column takes "102,5".
  input: {
    minWidth: 0,
    minHeight: TOUCH_SIZE,
    paddingHorizontal: space.xxs,
    paddingVertical: space.sm,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.control,
    backgroundColor: surfaces.control,
    color: tones.text,
    fontSize: 19,
    lineHeight: 26,
    fontWeight: '700',
    textAlign: 'center',
    fontVariant: ['tabular-nums'],
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  readOnly: { borderColor: lines.soft, color: tones.soft },
  wrong: { backgroundColor: surfaces.danger, borderColor: tones.danger },
  focused: { borderColor: tones.accent, boxShadow: `0 0 0 3px ${withOpacity(tones.accent, 0.16)}` },
});
