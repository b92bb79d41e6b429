/*
 * Draws a short text in a rounded frame, with the text in full colour and the border in the same
 * colour at 0.45 opacity.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { radius, tones, withOpacity } from '@/ui/theme';

interface TagProps {
  text: string;
  color?: string;
  /**
   * Without it the tag has no ground of its own.
   */
  fill?: string;
  /** In capitals. */
  loud?: boolean;
}

/** One word or two in a frame of their colour. */
export function Tag({ text, color = tones.soft, fill, loud }: TagProps) {
  return (
    <View style={[styles.tag, { borderColor: withOpacity(color, 0.45), backgroundColor: fill }]}>
      <AppText variant={loud ? 'eyebrow' : 'meta'} color={color}>
        {text}
      </AppText>
    </View>
  );
}

/**
 * A column stretches its children, so flex-start keeps the frame as narrow as its text.
 */
const styles = StyleSheet.create({
  tag: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    paddingHorizontal: 10,
    paddingVertical: 3,
    borderWidth: 1,
    borderRadius: radius.row,
  },
});
