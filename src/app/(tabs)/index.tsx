/*
 * Shows the today screen, which is imported directly and not lazily.
 */
import { useLocalSearchParams } from 'expo-router';
import { TodayScreen } from '@/today/screen/TodayScreen';

export default function TodayRoute() {
  // Only a single value of exactly 1 turns the preview on.
  const { previewEvening } = useLocalSearchParams();
  return <TodayScreen eveningPreview={previewEvening === '1'} />;
}
