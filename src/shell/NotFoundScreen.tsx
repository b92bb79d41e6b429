import { router } from 'expo-router';
import { Button } from '@/ui/Button';
import { EmptyState } from '@/ui/EmptyState';
import { Screen } from '@/ui/Screen';

export function NotFoundScreen() {
  return (
    <Screen>
      <EmptyState
        icon="compass-outline"
        title="Такой страницы нет"
        text="Возможно, ссылка устарела или ведёт в раздел, который ещё не открыт."
      >
        <Button label="На главную" onPress={() => router.dismissTo('/(tabs)')} />
      </EmptyState>
    </Screen>
  );
}
