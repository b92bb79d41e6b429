import { useEffect, useState, useSyncExternalStore } from 'react';
import { useOnFocus } from '@/ui/useOnFocus';
import { createConfirmation } from './createConfirmation';
import { openShipments } from './openShipments';

/** For as long as the screen is there: another order gets a screen of its own. */
export function useConfirmation(enrollmentId: string) {
  const [confirmation] = useState(() => createConfirmation(enrollmentId, { openShipments }));
  const state = useSyncExternalStore(confirmation.subscribe, confirmation.get);
  const promotion = useSyncExternalStore(confirmation.promotion.subscribe, confirmation.promotion.get);

  useEffect(() => {
    void confirmation.loadEnrollment();
    return confirmation.close;
  }, [confirmation]);
  useOnFocus(confirmation.enter, confirmation.leave);
  return { confirmation, state, promotion };
}
