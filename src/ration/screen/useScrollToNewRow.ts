import { useEffect, useRef } from 'react';
import type { ScrollView } from 'react-native';

/** A scroll right after a render would meet the old height. */
const LAYOUT_MS = 100;

/** A food is added to the end of the screen, which is seldom in sight. This shows it as the sheet closes. */
export function useScrollToNewRow(isAdding: boolean, rowCount: number) {
  const scroller = useRef<ScrollView>(null);
  const countAtOpening = useRef<number | null>(null);

  useEffect(() => {
    const before = countAtOpening.current;
    countAtOpening.current = isAdding ? (before ?? rowCount) : null;
    if (isAdding || before === null || rowCount <= before) return;
    const timer = setTimeout(() => scroller.current?.scrollToEnd(), LAYOUT_MS);
    return () => clearTimeout(timer);
  }, [isAdding, rowCount]);

  return scroller;
}
