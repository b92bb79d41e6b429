/*
 * Puts together the store, the transport, the day and the actions of one ration screen, and hands
 * out the few functions that the screen needs. Actions read and write the one shared store; food
 * goes out through the transport, which reports an arrived portion back to the add form. The store
 * must exist first, then the transport, then the day, as each is passed to the next.
 */
import { localToday, readLocalDay } from '@/lib/localDay';
import type { CoachedRationContext } from '../coachedRationContext';
import { rationTransport } from '../diary/rationTransport';
import { normalizeMealSlotParam } from '../values/mealSlots';
import { createAddPanel } from './addPanel';
import { createCoachTip } from './coachTip';
import { createItemActions } from './itemActions';
import { openMealDetail } from './openMealDetail';
import { createRationDay } from './rationDay';
import { createRationStore } from './rationState';

export interface RationOpening {
  ymd?: string;
  openSlot?: string;
  coached?: CoachedRationContext;
}

type RationBuilder = ReturnType<typeof createRationBuilder>;
export type RationActions = RationBuilder['actions'];

/** One day of one member, for as long as its screen is open. */
export function createRationBuilder({ ymd, openSlot, coached }: RationOpening) {
  const store = createRationStore({
    coached,
    ymd: coached?.day ?? readLocalDay(ymd) ?? localToday(),
    wantedSlot: normalizeMealSlotParam(openSlot) ?? 'breakfast',
  });
  // `closeArrived` is declared further down, so it has to be called through a function: naming it
  // directly here would throw before it is initialised.
  const transport = rationTransport(
    () => {
      // Read anew at each call, so a context given to `setCoached` counts from then on, and a
      // closed store makes it inactive.
      const context = store.get().coached;
      return context && { ...context, active: context.active && store.isOpen() };
    },
    (portion) => closeArrived(portion),
  );
  const day = createRationDay(store, transport);
  const { closeArrived, ...addPanel } = createAddPanel(store, transport, day);

  const actions = {
    ...addPanel,
    ...createItemActions(store, transport, day, addPanel.startEditItem),
    ...createCoachTip(store, addPanel.openAdd),
    load: () => day.load(),
    refresh: day.refresh,
    toggleMeal: (slot: string) => store.set({ wantedSlot: slot, isAdding: false }),
    openMealDetail: (index?: number) => openMealDetail(store.get(), index),
  };

  return {
    get: store.get,
    subscribe: store.subscribe,
    open: store.open,
    setCoached: (context: CoachedRationContext | undefined) => store.set({ coached: context }),
    actions,
  };
}
