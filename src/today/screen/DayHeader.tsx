import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { lines, space } from '@/ui/theme';

export function DayHeader({ dayNumber, ymd, mode }: { dayNumber: number | null; ymd: string; mode: string }) {
  return (
    <View style={styles.header}>
      <AppText variant="title" role="heading">
        Сегодня
      </AppText>
      <AppText variant="small" tone="muted">
        {`Day${dayNumber ?? '?'} · ${ymd} · ${mode}`}
      </AppText>
      <View style={styles.rule} />
    </View>
  );
}

const styles = StyleSheet.create({
  header: { paddingTop: space.sm },
  rule: { width: 56, height: 1, marginTop: space.md, backgroundColor: lines.accent },
});
