/*
 * Renders pressable underlined text that can be nested in other text, and shares the underline
 * with links built elsewhere.
 */
import { StyleSheet } from 'react-native';
import { AppText } from '@/ui/AppText';

/** A link inside a sentence. */
export function InlineLink({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <AppText role="link" tone="accent" selectable={false} style={linkStyles.underlined} onPress={onPress}>
      {label}
    </AppText>
  );
}

export const linkStyles = StyleSheet.create({ underlined: { textDecorationLine: 'underline' } });
