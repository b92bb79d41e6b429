import { useEffect, useState } from 'react';
import { sameInputs } from '@/lib/memoize';
import { countConfirmedChanges } from '@/lib/planStore/confirmedChanges';
import { useOnFocus } from '@/ui/useOnFocus';
import { useToday } from '@/ui/useToday';
import { createShopping } from '../createShopping';

type Route = Record<string, unknown>;

const textsOf = (route: Route) => Object.entries(route).flat(2);

export function useShopping(route: Route) {
  const [held, hold] = useState(() => ({ route, shopping: createShopping(route) }));
  // A link may hand another address to the screen that is already open.
  if (!sameInputs(textsOf(route), textsOf(held.route))) hold({ route, shopping: createShopping(route) });

  const { shopping } = held;
  const today = useToday();
  const [planChanges, setPlanChanges] = useState(countConfirmedChanges);
  useOnFocus(() => setPlanChanges(countConfirmedChanges()));
  // Left open over midnight, it may show last week's list, and ticks would go there. And while it waits in its tab, the
  // profile may gain an allergy.
  useEffect(() => shopping.list.open(), [shopping, today, planChanges]);
  return shopping;
}
