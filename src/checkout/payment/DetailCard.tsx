import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { DetailLine } from './enrollmentTexts';

/** What was chosen, to be checked line by line. */
export function DetailCard({ title, lines }: { title: string; lines: DetailLine[] }) {
  const largeText = useLargeText();
  return (
    <Card title={title}>
      {lines.map(([name, value]) => (
        <View key={name} style={!largeText && styles.line}>
          <AppText variant="small" tone="muted" style={!largeText && styles.name}>
            {name}
          </AppText>
          <AppText variant="smallStrong" style={!largeText && styles.value}>
            {value}
          </AppText>
        </View>
      ))}
    </Card>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', gap: space.md },
  name: { width: '40%' },
  value: { flex: 1 },
});
