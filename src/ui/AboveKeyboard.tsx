import { KeyboardAvoidingView, StyleSheet, type ViewProps } from 'react-native';

interface AboveKeyboardProps extends ViewProps {
  /** What the content keeps free for the system's bar; the keyboard may cover that much. */
  bottomInset: number;
}

/** Android draws the app edge to edge and no longer shrinks it for the keyboard. Must start at the window's top. */
export function AboveKeyboard({ bottomInset, style, ...rest }: AboveKeyboardProps) {
  return (
    <KeyboardAvoidingView
      behavior="padding"
      keyboardVerticalOffset={-bottomInset}
      style={[styles.fill, style]}
      {...rest}
    />
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
