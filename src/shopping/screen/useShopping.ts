import { useEffect, useState } from 'react';
import { sameInputs } from '@/lib/memoize';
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
  // Left open over midnight, it may show last week's list, and ticks would go there.
  useEffect(() => shopping.list.open(), [shopping, today]);
  return shopping;
}
