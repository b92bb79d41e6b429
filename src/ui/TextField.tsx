import { type Ref, useState } from 'react';
import {
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  View,
  type ViewStyle,
} from 'react-native';
import { selectOnFocus } from '@/platform/selectOnFocus';
import { AppText, textStyles } from './AppText';
import { Icon, type IconName } from './Icon';
import { useScaledText, useTextScale } from './textScale';
import { lines, radius, space, surfaces, tones, TOUCH_SIZE, withOpacity } from './theme';
import { useLargeText } from './useLargeText';

const LABEL_MARGIN = 5;

export interface TextFieldProps extends Omit<TextInputProps, 'style'> {
  label: string;
  /**
   * Saves a line: the empty field shows the label as its placeholder, the filled one above its text. A longer
   * placeholder takes the label's place only at ordinary text sizes.
   */
  labelInside?: boolean;
  /** For a cell of a table, whose heads say what it holds: the label is only spoken. */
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
  labelInside,
  labelHidden,
  hint,
  error,
  icon,
  unit,
  style,
  inputStyle,
  onFocus,
  onBlur,
  selectTextOnFocus,
  placeholder = labelInside ? label : undefined,
  ...input
}: TextFieldProps) {
  const [focused, setFocused] = useState(false);
  const largeText = useLargeText();
  const labelHeight = textStyles.meta.lineHeight * useTextScale();
  const isLabelRaised = !!labelInside && !!input.value;
  const showsLargeLabel = !!labelInside && !input.value && largeText;
  const scaledStyle = useScaledText([
    textStyles.body,
    styles.input,
    labelInside && roomForLabel(labelHeight, isLabelRaised),
    showsLargeLabel && styles.wholeLabel,
    input.multiline && styles.multiline,
    input.readOnly && styles.dimmed,
    inputStyle,
  ]);

  const noteFocus: TextInputProps['onFocus'] = (event) => {
    setFocused(true);
    onFocus?.(event);
  };

  return (
    <View style={[styles.field, style]}>
      {!labelInside && !labelHidden && (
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
        {icon && !largeText && (
          <View style={input.multiline && styles.besideFirstLine}>
            <Icon name={icon} tone="muted" />
          </View>
        )}
        <View style={styles.entry}>
          {isLabelRaised && (
            <AppText aria-hidden variant="meta" tone="muted" style={styles.raisedLabel}>
              {label}
            </AppText>
          )}
          <TextInput
            aria-label={label}
            placeholder={showsLargeLabel ? label : placeholder}
            accessibilityHint={error || hint || unit}
            placeholderTextColor={tones.muted}
            cursorColor={tones.accent}
            selectionColor={withOpacity(tones.accent, 0.4)}
            {...(selectTextOnFocus ? selectOnFocus({ focused, onFocus: noteFocus }) : { onFocus: noteFocus })}
            onBlur={(event) => {
              setFocused(false);
              onBlur?.(event);
            }}
            style={scaledStyle}
            {...input}
          />
        </View>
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

/** The field is as tall empty as filled, and a tap on the raised label still reaches the input. */
function roomForLabel(labelHeight: number, isRaised: boolean) {
  const padding = LABEL_MARGIN + labelHeight / 2;
  return isRaised
    ? {
        marginTop: -LABEL_MARGIN - labelHeight,
        paddingTop: LABEL_MARGIN + labelHeight,
        paddingBottom: LABEL_MARGIN,
      }
    : { paddingTop: padding, paddingBottom: padding };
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
  dimmed: { color: tones.soft },
  entry: { flex: 1, minWidth: 0 },
  raisedLabel: { marginTop: LABEL_MARGIN },
  // The box shows the focus, so a browser's own ring is turned off.
  input: {
    width: '100%',
    minHeight: TOUCH_SIZE,
    paddingHorizontal: 0,
    paddingVertical: space.md,
    color: tones.text,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  // Enlarged like typed text, a label of two words would lose its end.
  wholeLabel: { fontSize: textStyles.meta.fontSize },
  multiline: { minHeight: 112, textAlignVertical: 'top' },
  besideFirstLine: { alignSelf: 'flex-start', paddingTop: space.md },
});
