import type { ErrorBoundaryProps } from 'expo-router';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Button } from '@/ui/Button';
import { EmptyState } from '@/ui/EmptyState';
import { Screen } from '@/ui/Screen';
import { space } from '@/ui/theme';
import { useStartOver } from './useStartOver';

/** Stands in for a screen, or for the tabs, when drawing it has thrown. The rest of the app goes on working. */
export function ScreenError({ retry }: ErrorBoundaryProps) {
  const startOver = useStartOver();
  return (
    <Failure text="Этот экран не открылся. Вернись на главную или попробуй ещё раз.">
      {/* Starting over also drops the broken screen, which would otherwise wait in its tab. */}
      <Button label="На главную" onPress={() => startOver('(tabs)')} />
      <Button variant="secondary" label="Повторить" onPress={() => void retry()} />
    </Failure>
  );
}

/** Stands in for the whole app, so there is nowhere to navigate. */
export function AppError({ retry }: ErrorBoundaryProps) {
  return (
    <Failure text="Попробуй ещё раз. Если не поможет, закрой приложение и открой его снова.">
      <Button label="Повторить" onPress={() => void retry()} />
    </Failure>
  );
}

function Failure({ text, children }: { text: string; children: ReactNode }) {
  return (
    <Screen>
      <EmptyState icon="alert-circle-outline" title="Что-то пошло не так" text={text}>
        <View style={{ gap: space.sm }}>{children}</View>
      </EmptyState>
    </Screen>
  );
}
