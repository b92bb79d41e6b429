/*
 * Shows the plan title and a prompt to fill in the profile first, with no state or actions.
 */
import { EmptyState } from '@/ui/EmptyState';
import { Screen } from '@/ui/Screen';
import { PlanTitle } from './header/PlanTitle';

export function NoProfileView() {
  return (
    <Screen>
      <PlanTitle />
      <EmptyState icon="account-outline" title="Сначала заполни профиль, чтобы собрать план." />
    </Screen>
  );
}
