import { ComingSoonScreen } from '@/shell/ComingSoonScreen';

export default function WelcomeRoute() {
  return (
    <ComingSoonScreen title="Velmolab" icon="creation-outline" text="Здесь будет знакомство с приложением." />
  );
}
