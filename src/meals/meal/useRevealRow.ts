import { useEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, type ScrollView, useWindowDimensions } from 'react-native';
import { clamp } from '@/lib/numbers';

/** A phone that is told to scroll right after a render stops at the old height. */
const SETTLE_MS = 80;

/** Scrolls once to the row, a little below the top, as soon as the row and its list have a place. */
export function useRevealRow(rowKey: string | undefined) {
  const scrollRef = useRef<ScrollView>(null);
  const revealed = useRef<string>(undefined);
  const [listY, setListY] = useState<number>();
  const [rowYs, setRowYs] = useState<Record<string, number>>({});
  const offset = clamp(0.28 * useWindowDimensions().height, 132, 230);
  const rowY = rowKey ? rowYs[rowKey] : undefined;

  useEffect(() => {
    if (listY === undefined || rowY === undefined || revealed.current === rowKey) return;
    const timer = setTimeout(() => {
      revealed.current = rowKey;
      scrollRef.current?.scrollTo({ y: Math.max(0, listY + rowY - offset), animated: true });
    }, SETTLE_MS);
    return () => clearTimeout(timer);
  }, [rowKey, listY, rowY, offset]);

  return {
    scrollRef,
    onListLayout: ({ nativeEvent }: LayoutChangeEvent) => setListY(nativeEvent.layout.y),
    onRowLayout: (key: string, y: number) => setRowYs((known) => ({ ...known, [key]: y })),
  };
}
