import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function CoachingPhotoReportRoute() {
  return (
    <ComingSoonScreen
      title="Фотоотчёты"
      icon="camera-outline"
      text="Здесь будут фотоотчёты подопечного."
      back="/(tabs)"
    />
  );
}
