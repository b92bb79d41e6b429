/*
 * Sets a small heading over a text.
 */
import { StyleSheet, View } from 'react-native';
import { space } from '@/ui/theme';
import { Prose } from './Prose';
import { PartHeading } from './ReadingSection';

/** Nothing at all without a text. */
export function LabelledText({
  label,
  color,
  children,
}: {
  label: string;
  color?: string;
  /**
   * A single string: text spread over several lines of JSX arrives joined by spaces, so callers
   * can wrap it freely.
   */
  children: string;
}) {
  if (!children) return null;
  return (
    <View style={styles.block}>
      <PartHeading color={color}>{label}</PartHeading>
      <Prose>{children}</Prose>
    </View>
  );
}

const styles = StyleSheet.create({ block: { gap: space.xs } });
