import { StyleSheet } from 'react-native';
import { AppText, type AppTextProps } from '@/ui/AppText';

/** What the member reads at leisure: the lines stand further apart than elsewhere. */
export function Prose({ style, ...text }: AppTextProps) {
  return <AppText tone="soft" style={[styles.prose, style]} {...text} />;
}

const styles = StyleSheet.create({ prose: { fontSize: 16, lineHeight: 25 } });
