import { useEffect } from 'react';
import { backButton } from '@/platform/backButton';
import { useLatest } from './useLatest';

/** While `active`, the back button and Escape do this and nothing else. The last to become active wins. */
export function useBackButton(active: boolean, onBack: () => void) {
  const goBack = useLatest(onBack);
  useEffect(() => {
    if (!active) return;
    return backButton.listen(() => {
      goBack();
      return true;
    });
  }, [active, goBack]);
}
