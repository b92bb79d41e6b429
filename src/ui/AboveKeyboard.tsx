import { KeyboardAvoidingView, StyleSheet, type ViewProps } from 'react-native';

interface AboveKeyboardProps extends ViewProps {
  /** What the content keeps free for the system's bar; the keyboard may cover that much. */
  bottomInset: number;
  /** How far below the window's top it starts. */
  top?: number;
}

/** Android draws the app edge to edge and no longer shrinks it for the keyboard. */
export function AboveKeyboard({ bottomInset, top = 0, style, ...rest }: AboveKeyboardProps) {
  return (
    <KeyboardAvoidingView
      behavior="padding"
      keyboardVerticalOffset={top - bottomInset}
      style={[styles.fill, style]}
      {...rest}
    />
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
