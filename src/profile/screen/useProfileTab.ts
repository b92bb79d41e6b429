import { useIsFocused } from 'expo-router';
import { useEffect, useState } from 'react';
import { AUTH_SESSION_INVALIDATED_EVENT } from '@/lib/session/authSessionService';
import { onClear } from '@/lib/session/memberData';
import { memberTurn } from '@/lib/session/memberTurn';
import { appEvents } from '@/platform/appEvents';
import { appState } from '@/platform/appState';
import { createProfileTab } from '../state/createProfileTab';
import type { TabView } from '../state/tabView';

/** Makes the tab's stores, and loads whenever it comes into view or `reload` changes. */
export function useProfileTab(view: TabView, reload: string) {
  const [tab] = useState(() => createProfileTab(view));
  const [refreshing, setRefreshing] = useState(false);
  const focused = useIsFocused();

  useEffect(() => {
    // The phone may change hands on another screen; the next person must not glimpse this one's form.
    if (!focused) return memberTurn.subscribe(tab.forms.forget);
    void tab.loadProfileTab(
      tab.forms.get().stage === 'blank' ? undefined : 'Ошибка focus-refresh membership',
    );
    const stops = [
      appEvents.listen(AUTH_SESSION_INVALIDATED_EVENT, () => void tab.loadProfileTab()),
      // The form only: whoever changes their address has been away to read the code in their mail.
      appState.subscribe((active) => active && void tab.forms.load()),
    ];
    return () => stops.forEach((stop) => stop());
  }, [tab, focused, reload]);

  useEffect(() => onClear('registrationDraft', tab.forms.forget), [tab]);

  async function onRefresh() {
    setRefreshing(true);
    await tab.loadProfileTab('Ошибка pull-refresh профиля');
    setRefreshing(false);
  }

  return { tab, refresh: { refreshing, onRefresh } };
}
