import { router, useFocusEffect, useNavigation } from 'expo-router';
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import type { Address } from '@/lib/addressValues';
import { useLatest } from '@/ui/useLatest';
import { openMembershipEntry } from '../../openMembershipEntry';
import { createSupplyItem } from '../createSupplyItem';

/** The item of this screen, loaded whenever it comes into view or its address changes. */
export function useSupplyItem(address: Address, showConditions: () => void) {
  const onConditions = useLatest(showConditions);
  const navigation = useNavigation();
  const [item] = useState(() =>
    createSupplyItem({
      isInView: () => navigation.isFocused(),
      openSignIn: (params) => router.push({ pathname: '/auth/email', params }),
      openMembershipEntry: () => void openMembershipEntry(router, navigation),
      openConfirmation: (enrollmentId) =>
        router.push({ pathname: '/(tabs)/supply/confirm', params: { enrollmentId } }),
      showConditions: onConditions,
    }),
  );
  const state = useSyncExternalStore(item.subscribe, item.get);

  // The router gives a new object with every render, mostly with the same values.
  const values = JSON.stringify(address);
  useFocusEffect(useCallback(() => void item.open(JSON.parse(values)), [item, values]));
  useEffect(() => item.close, [item]);
  return { item, state };
}
