/*
 * Fills the place of the food list when a meal has no rows, telling a snapshot that is still
 * loading from food that has not come.
 */
import { Card } from '@/ui/Card';
import { EmptyState } from '@/ui/EmptyState';

interface EmptyMealProps {
  snapshotLoading: boolean;
  familyPlan: boolean;
  hasHandOff: boolean;
}

export function EmptyMeal({ snapshotLoading, familyPlan, hasHandOff }: EmptyMealProps) {
  // Loading goes first, whatever the other two say. After that they act separately: the family
  // flag picks icon and title, the hand-over picks the advice, so all four pairings can occur.
  return (
    <Card>
      {snapshotLoading ? (
        <EmptyState
          icon="history"
          title="Поднимаю сохранённый приём"
          text="Показываю экран после перехода и восстанавливаю последний реальный слепок приёма."
        />
      ) : (
        <EmptyState
          icon={familyPlan ? 'account-group-outline' : 'silverware-fork-knife'}
          title={familyPlan ? 'Семейный приём ещё подтягивается' : 'Приём ещё не загрузился'}
          text={
            hasHandOff
              ? 'Я не подставляю шаблон вместо рациона. Вернись на вкладку План и открой AI планер после загрузки продуктов.'
              : 'Я не подставляю демо-еду вместо реального плана. Открой AI планер из конкретного приёма во вкладке План.'
          }
        />
      )}
    </Card>
  );
}
