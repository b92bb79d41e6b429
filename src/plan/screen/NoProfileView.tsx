import { Button } from '@/ui/Button';
import { EmptyState } from '@/ui/EmptyState';
import { isProfileAuthError, openProfile } from '@/ui/LeadToSignIn';
import { Screen } from '@/ui/Screen';
import { PlanTitle } from './header/PlanTitle';

export function NoProfileView({ planError }: { planError: string }) {
  return (
    <Screen>
      <PlanTitle />
      <EmptyState icon="account-outline" title="Сначала заполни профиль, чтобы собрать план.">
        <Button
          label={isProfileAuthError(planError) ? 'Открыть профиль и войти' : 'Открыть профиль'}
          onPress={openProfile}
        />
      </EmptyState>
    </Screen>
  );
}
