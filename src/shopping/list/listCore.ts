/**
 * The shown list is never written, only worked out: the service's list, the outbox laid over it, and on top the
 * marks that are still being stored. A change passes from one layer to the next in a single step, so it neither
 * blinks on its way nor outlives a refusal.
 */
import { createStore } from '@/lib/createStore';
import { memoize } from '@/lib/memoize';
import type { MutationOperation } from '@/lib/mutationOutbox/operation';
import { familyPlanMutationBlocksUnrelatedEdit } from '@/lib/mutationOutbox/projection/trustedDelta';
import type { FamilyShoppingWeek } from '@/lib/shopping/shoppingWeek';
import { contextOf, type ListAddress, type Viewer } from './listContext';
import { belongsToList, isFamilyPlanMutationOperation, noticeOf } from './listOperations';
import type { ListState } from './listState';
import { projectShoppingListOutbox } from './overlay';
import { withMark } from './rows';

export type Mark = { itemKey: string; isPurchased: boolean };

type Facts = Viewer &
  Pick<ListState, 'isLoading' | 'isRefreshing' | 'loadError' | 'savingItemKey' | 'operations'> & {
    /** The service's list, with what it has confirmed since. */
    served: FamilyShoppingWeek | null;
    /** Names the revision of the last family list that is known to be on the disk. */
    persistedKey: string;
    /** Family changes that have left the outbox as done before `served` shows them. */
    finished: MutationOperation[];
    unstoredMarks: Mark[];
    isOutboxUnreadable: boolean;
  };

const OUTBOX_UNREADABLE = 'Не удалось прочитать изменения на устройстве. Отметки могут быть неточными.';

export const NO_LIST: Partial<Facts> = {
  served: null,
  unstoredMarks: [],
  savingItemKey: null,
  isLoading: true,
};

export type ListCore = ReturnType<typeof createListCore>;

export function createListCore(address: ListAddress) {
  const store = createStore<Facts>({
    member: null,
    profile: null,
    family: null,
    knownFamily: null,
    mode: address.mode,
    served: null,
    persistedKey: '',
    operations: [],
    finished: [],
    unstoredMarks: [],
    isOutboxUnreadable: false,
    isLoading: true,
    isRefreshing: false,
    loadError: '',
    savingItemKey: null,
  });
  let edits = 0;

  const layered = memoize(
    (
      served: FamilyShoppingWeek,
      finished: MutationOperation[],
      operations: MutationOperation[],
      marks: Mark[],
      scope: 'family' | 'personal',
      familyId: string,
    ) =>
      marks.reduce(
        withMark,
        projectShoppingListOutbox(served, [...finished, ...operations], { scope, familyId }),
      ),
  );

  const stateOf = memoize((facts: Facts): ListState => {
    const { served, finished, operations, unstoredMarks } = facts;
    const context = contextOf(address, facts, served);
    const scope = context.isFamilyList ? 'family' : 'personal';
    const own = operations.filter((operation) => belongsToList(operation, context));
    return {
      mode: facts.mode,
      list: served && layered(served, finished, operations, unstoredMarks, scope, context.familyId),
      family: facts.family,
      profile: facts.profile,
      context,
      isLoading: facts.isLoading,
      isRefreshing: facts.isRefreshing,
      loadError: facts.loadError || (served && facts.isOutboxUnreadable ? OUTBOX_UNREADABLE : ''),
      savingItemKey: facts.savingItemKey,
      operations,
      notice: noticeOf(own),
      isAwaitingAmounts: context.isFamilyList && own.some(isFamilyPlanMutationOperation),
      isRemovalBlocked: context.isFamilyList && own.some(familyPlanMutationBlocksUnrelatedEdit),
    };
  });
  const get = () => stateOf(store.get());

  return {
    address,
    get,
    subscribe: store.subscribe,
    facts: store.get,
    set: store.patch,
    listOperations: () => get().operations.filter((operation) => belongsToList(operation, get().context)),
    /** An answer that was asked for before an edit is dropped. */
    noteEdit: () => void (edits += 1),
    editCount: () => edits,
  };
}
