/*
 * Heads the screen with a title and one line of day number, date and mode; an unknown day number
 * reads as "?", and a short screen gives up the thin rule beneath to save height.
 */
import { StyleSheet, View } from 'react-native';
import { ScreenHeader } from '@/ui/Screen';
import { lines, space } from '@/ui/theme';
import { useShortScreen } from '@/ui/useShortScreen';

export function DayHeader({ dayNumber, ymd, mode }: { dayNumber: number | null; ymd: string; mode: string }) {
  const shortScreen = useShortScreen();
  return (
    <View>
      <ScreenHeader title="Сегодня" subtitle={`Day${dayNumber ?? '?'} · ${ymd} · ${mode}`} />
      {!shortScreen && <View style={styles.rule} />}
    </View>
  );
}

const styles = StyleSheet.create({
  rule: { width: 56, height: 1, marginTop: space.sm, backgroundColor: lines.accent },
});
