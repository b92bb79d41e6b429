import { invalidateFamilyWeekPlan } from '@/lib/family/familyWeekInvalidation';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import type { ShoppingList } from '../list/createShoppingList';
import type { EditScope } from './editScope';
import type { ReplacementTarget } from './replacementTarget';

/**
 * Runs writes that go past the outbox, and tells the plan however they end. After a failure the list is loaded
 * anew too: the writes before it stay applied, and one whose answer was lost may be.
 */
export async function changeMeals<Result>(
  { list, target, scope }: { list: ShoppingList; target: ReplacementTarget; scope: EditScope },
  write: () => Promise<Result>,
): Promise<Result> {
  try {
    return await write();
  } catch (error) {
    void list.reload({ refreshing: true });
    throw error;
  } finally {
    await (target.mode === 'week' ? notePlanChanged({ userId: scope.userId }) : invalidateFamilyWeekPlan());
  }
}
