import { StyleSheet } from 'react-native';
import { AppText, type AppTextProps } from '@/ui/AppText';

/** What the member reads at leisure: the lines stand further apart than elsewhere. */
export function Prose({ style, tone = 'soft', ...text }: AppTextProps) {
  return <AppText style={[styles.prose, style]} {...text} tone={tone} />;
}

const styles = StyleSheet.create({ prose: { fontSize: 16, lineHeight: 25 } });
