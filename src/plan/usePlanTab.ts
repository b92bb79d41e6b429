/*
 * Binds one plan tab object to the screen's life: it receives the link and is opened in effects,
 * follows focus and blur, and feeds its state to React through subscribe and get. The link effect
 * is declared before the opening one, so on mount the tab knows its link when it opens.
 */
import { useNavigation } from 'expo-router';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { useLeaveOvernight } from '@/ui/useLeaveOvernight';
import { useOnFocus } from '@/ui/useOnFocus';
import { createPlanTab } from './state/createPlanTab';
import type { PlanLink } from './state/planTabState';

/**
 * setParams merges, so a key has to be named to be cleared; the Record type demands a new entry
 * here when PlanLink grows.
 */
const NO_LINK: Record<keyof PlanLink, undefined> = {
  openYmd: undefined,
  openMode: undefined,
  openTraining: undefined,
  openMealSlot: undefined,
  openMealIndex: undefined,
};

export function usePlanTab(link: PlanLink) {
  const [tab] = useState(createPlanTab);
  useEffect(() => tab.followLink(link), [tab, link]);
  useEffect(() => tab.open(), [tab]);
  useOnFocus(tab.focus, tab.blur);
  useLinkForOneVisit(link);
  const state = useSyncExternalStore(tab.subscribe, tab.get);
  const selectedYmd = state.selectedYmd ?? '';
  useLeaveOvernight(selectedYmd, () => tab.leaveEndedDay(selectedYmd));
  return { state, actions: tab.actions };
}

/** Left in the route, the link would look unchanged when the member follows it again, and open nothing. */
function useLinkForOneVisit({ openYmd }: PlanLink) {
  const navigation = useNavigation<{
    addListener: (event: 'blur', listener: () => void) => () => void;
    setParams: (link: PlanLink) => void;
  }>();
  useEffect(() => {
    if (openYmd) return navigation.addListener('blur', () => navigation.setParams(NO_LINK));
  }, [navigation, openYmd]);
}
