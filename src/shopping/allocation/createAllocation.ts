import { createStore } from '@/lib/createStore';
import { type JsonRecord, readText } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import { failureNames, inventoryErrorText } from '../inventoryErrorText';
import type { ShoppingList } from '../list/createShoppingList';
import { applyPersonalAllocation, enqueueFamilyAllocation, requestPreview } from './allocationRequests';

/** The sheet is open while there is a preview. */
type AllocationState = { preview: JsonRecord | null; isLoading: boolean; isApplying: boolean };

export type Allocation = ReturnType<typeof createAllocation>;

/** Spreads the food at home over the week's unconfirmed meals: first as a preview, then for real. */
export function createAllocation({ list }: { list: ShoppingList }) {
  const store = createStore<AllocationState>({ preview: null, isLoading: false, isApplying: false });

  function askToWait() {
    alerts.show('Список обновляется', 'Распределение будет доступно после обновления количества.');
  }

  async function previewAllocation() {
    const { context, mode, isAwaitingAmounts } = list.get();
    if (!context.isStockEditable || store.get().isLoading) return;
    if (isAwaitingAmounts) return askToWait();

    store.patch({ isLoading: true });
    try {
      const preview = await requestPreview(context);
      // Over the other mode's list, a family's preview would be applied to the member's own plan.
      if (list.get().mode === mode) store.patch({ preview });
    } catch (error) {
      alerts.show('Распределение', inventoryErrorText(error));
    } finally {
      store.patch({ isLoading: false });
    }
  }

  async function applyToFamily(preview: JsonRecord) {
    list.holdOperation(await enqueueFamilyAllocation(preview, list.get().context));
    store.patch({ preview: null });
    alerts.show(
      'Распределение началось',
      'Безопасные изменения уже поставлены в очередь и синхронизируются в фоне.',
    );
  }

  async function applyToOwnPlan(preview: JsonRecord) {
    await applyPersonalAllocation(preview, list.get());
    store.patch({ preview: null });
    alerts.show(
      'Рацион обновлён',
      preview.partial_apply
        ? 'Безопасные приёмы распределены из доступного запаса. Дни без точного варианта и подтверждённые приёмы не изменились.'
        : 'Оставшиеся приёмы распределены из доступного запаса. Подтверждённые приёмы не изменились.',
    );
    void list.reload({ refreshing: true });
  }

  async function applyAllocation() {
    const { preview, isApplying } = store.get();
    const { context, isAwaitingAmounts } = list.get();
    if (isApplying) return;
    if (isAwaitingAmounts) return askToWait();
    if (!preview || !readText(preview.preview_id)) return;

    store.patch({ isApplying: true });
    try {
      await (context.isFamilyList ? applyToFamily(preview) : applyToOwnPlan(preview));
    } catch (error) {
      alerts.show('Распределение', inventoryErrorText(error));
      if (failureNames(error, 'preview_stale')) store.patch({ preview: null });
      // The meals may have changed all the same.
      void list.reload({ refreshing: true });
    } finally {
      store.patch({ isApplying: false });
    }
  }

  function closeAllocation() {
    if (!store.get().isApplying) store.patch({ preview: null });
  }

  return { get: store.get, subscribe: store.subscribe, previewAllocation, applyAllocation, closeAllocation };
}
