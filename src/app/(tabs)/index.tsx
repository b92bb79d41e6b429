import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function TodayRoute() {
  return (
    <ComingSoonScreen
      title="Сегодня"
      icon="calendar-today-outline"
      text="Здесь будет ваш день: питание, тренировка и вода."
    />
  );
}
