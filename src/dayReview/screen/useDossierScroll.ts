import { useEffect, useRef, useState } from 'react';
import type { LayoutChangeEvent, ScrollView } from 'react-native';
import { reducedMotion } from '@/platform/reducedMotion';

const SETTLE_MS = 80;
/** What stays in sight above the dossier. */
const ROOM_ABOVE = 18;

/** Scrolls the history to the dossier of the day that was picked, as soon as it is known where that begins. */
export function useDossierScroll(activeYmd: string | null) {
  const historyRef = useRef<ScrollView>(null);
  const isDue = useRef(false);
  /** A new one for each pick, so that a day picked twice is scrolled to twice. */
  const [pick, setPick] = useState({});
  const [archiveTop, setArchiveTop] = useState<number | null>(null);
  const [dossierTop, setDossierTop] = useState<number | null>(null);

  useEffect(() => {
    if (!isDue.current || !activeYmd || archiveTop === null || dossierTop === null) return;
    isDue.current = false;
    const y = Math.max(0, archiveTop + dossierTop - ROOM_ABOVE);
    const scroll = () => historyRef.current?.scrollTo({ y, animated: !reducedMotion.get() });
    const timer = setTimeout(scroll, SETTLE_MS);
    return () => clearTimeout(timer);
  }, [pick, activeYmd, archiveTop, dossierTop]);

  return {
    historyRef,
    onArchiveLayout: ({ nativeEvent }: LayoutChangeEvent) => setArchiveTop(nativeEvent.layout.y),
    onDossierLayout: ({ nativeEvent }: LayoutChangeEvent) => setDossierTop(nativeEvent.layout.y),

    scrollToDossier({ isHistoryOpen }: { isHistoryOpen: boolean }) {
      isDue.current = true;
      setPick({});
      // It is laid out anew, and not always at the same height.
      if (!isHistoryOpen) setDossierTop(null);
    },
  };
}
