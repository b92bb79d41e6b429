/*
 * Loads the photo report screen on demand for the ward named in the address, which is passed on
 * unparsed.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';

const CoachingPhotoReport = lazyScreen(
  () => import('@/trainer/screen/CoachingPhotoReport'),
  'CoachingPhotoReport',
  { title: 'Фотоотчёты подопечного' },
);

export default function CoachingPhotoReportRoute() {
  return <CoachingPhotoReport ward={useLocalSearchParams().ward} />;
}
