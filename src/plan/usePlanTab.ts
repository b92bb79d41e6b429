import { useEffect, useState, useSyncExternalStore } from 'react';
import { useOnFocus } from '@/ui/useOnFocus';
import { createPlanTab } from './state/createPlanTab';
import type { PlanLink } from './state/planTabState';

export function usePlanTab(link: PlanLink) {
  const [tab] = useState(createPlanTab);
  useEffect(() => tab.followLink(link), [tab, link]);
  useEffect(() => tab.open(), [tab]);
  useOnFocus(tab.focus, tab.blur);
  return { state: useSyncExternalStore(tab.subscribe, tab.get), actions: tab.actions };
}
