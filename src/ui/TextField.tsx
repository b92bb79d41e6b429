import { type Ref, useState } from 'react';
import {
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  View,
  type ViewStyle,
} from 'react-native';
import { AppText, textStyles } from './AppText';
import { Icon, type IconName } from './Icon';
import { useScaledText } from './textScale';
import { lines, radius, space, surfaces, tones, withOpacity } from './theme';

export interface TextFieldProps extends Omit<TextInputProps, 'style'> {
  label: string;
  /** Only spoken, for a field whose placeholder says enough. */
  labelHidden?: boolean;
  hint?: string;
  /** Shown in place of the hint. */
  error?: string;
  icon?: IconName;
  unit?: string;
  style?: StyleProp<ViewStyle>;
  inputStyle?: TextInputProps['style'];
  ref?: Ref<TextInput>;
}

export function TextField({
  label,
  labelHidden,
  hint,
  error,
  icon,
  unit,
  style,
  inputStyle,
  onFocus,
  onBlur,
  ...input
}: TextFieldProps) {
  const [focused, setFocused] = useState(false);
  const scaledStyle = useScaledText([
    textStyles.body,
    styles.input,
    input.multiline && styles.multiline,
    inputStyle,
  ]);

  return (
    <View style={[styles.field, style]}>
      {!labelHidden && (
        <AppText aria-hidden variant="smallStrong" tone="soft">
          {label}
        </AppText>
      )}
      <View
        style={[
          styles.box,
          focused && styles.focused,
          !!error && styles.invalid,
          input.readOnly && styles.readOnly,
        ]}
      >
        {icon && <Icon name={icon} tone="muted" />}
        <TextInput
          aria-label={label}
          accessibilityHint={error || hint || unit}
          placeholderTextColor={tones.muted}
          cursorColor={tones.accent}
          selectionColor={withOpacity(tones.accent, 0.4)}
          onFocus={(event) => {
            setFocused(true);
            onFocus?.(event);
          }}
          onBlur={(event) => {
            setFocused(false);
            onBlur?.(event);
          }}
          style={scaledStyle}
          {...input}
        />
        {!!unit && <AppText tone="muted">{unit}</AppText>}
      </View>
      {!!error && (
        <AppText role="alert" aria-live="polite" variant="small" tone="danger">
          {error}
        </AppText>
      )}
      {!error && !!hint && (
        <AppText variant="small" tone="muted">
          {hint}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  field: { gap: 6 },
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    paddingHorizontal: space.md,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.control,
    backgroundColor: surfaces.control,
  },
  focused: { borderColor: tones.accent, boxShadow: `0 0 0 3px ${withOpacity(tones.accent, 0.16)}` },
  invalid: { borderColor: tones.danger },
  readOnly: { borderColor: lines.soft },
  // The box shows the focus, so a browser's own ring is turned off.
  input: {
    flex: 1,
    minWidth: 0,
    minHeight: 50,
    paddingHorizontal: 0,
    paddingVertical: space.md,
    color: tones.text,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  multiline: { minHeight: 112, textAlignVertical: 'top' },
});
