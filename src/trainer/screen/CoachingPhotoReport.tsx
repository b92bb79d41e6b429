/*
 * Takes a ward's id as an unknown value and tests it before anything is read with it. A usable id
 * mounts the photo reports already open and in the trainer's view, keyed by ward so that another
 * id starts afresh; otherwise a line of text takes their place.
 */
import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { NativePhotoReports } from '@/coaching/progress/NativePhotoReports';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Screen, ScreenHeader } from '@/ui/Screen';
import { space } from '@/ui/theme';

const LONGEST_ID = 128;

/** One ward's photo reports, for the trainer who comes from a notice. */
export function CoachingPhotoReport({ ward }: { ward?: unknown }) {
  // An array, such as a repeated query parameter gives, fails the typeof test, as does undefined;
  // 128 characters pass, 129 don't.
  const isKnown = typeof ward === 'string' && ward !== '' && ward.length <= LONGEST_ID;
  return (
    <Screen>
      <View>
        <Button
          compact
          variant="quiet"
          label="← Тренерская"
          onPress={() => router.replace('/(tabs)/more/coaching')}
          style={styles.back}
        />
        <ScreenHeader title="Фотоотчёты подопечного" />
      </View>
      {isKnown ? (
        <NativePhotoReports key={ward} ward={ward} self={false} initialOpen />
      ) : (
        <AppText tone="muted">Не удалось определить подопечного.</AppText>
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  back: { alignSelf: 'flex-start', paddingHorizontal: 0, marginBottom: -space.sm },
});
