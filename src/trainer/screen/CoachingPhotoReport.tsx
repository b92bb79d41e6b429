import { router } from 'expo-router';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { NativePhotoReports } from '@/coaching/progress/NativePhotoReports';
import { AppText } from '@/ui/AppText';
import { Screen } from '@/ui/Screen';

const LONGEST_ID = 128;

/** One ward's photo reports, for the trainer who comes from a notice. */
export function CoachingPhotoReport({ ward }: { ward?: unknown }) {
  const isKnown = typeof ward === 'string' && ward !== '' && ward.length <= LONGEST_ID;
  return (
    <Screen title="Фотоотчёты подопечного">
      {isKnown ? (
        <NativePhotoReports key={ward} ward={ward} self={false} initialOpen />
      ) : (
        <AppText tone="muted">Не удалось определить подопечного.</AppText>
      )}
      <EditorAction
        variant="quiet"
        label="← Тренерская"
        onPress={() => router.replace('/(tabs)/more/coaching')}
      />
    </Screen>
  );
}
