import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function ProfileRoute() {
  return (
    <ComingSoonScreen
      title="Профиль"
      icon="account-outline"
      text="Здесь будут ваши данные, цель и членство в кооперативе."
      back="/(tabs)"
    />
  );
}
