import { useLayoutEffect, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollView, View } from 'react-native';
import { space } from '@/ui/theme';
import type { OfferCard } from '../offers/offerCard';

/**
 * A meal's first edit brings the recount card in above the list, and would push the edited row out of sight and
 * another one's button under the finger. The page is scrolled by as much before it is drawn, and back when the card goes.
 */
export function useListHeldInPlace(slot: string, offerKind: OfferCard['kind'] | undefined) {
  const scrollRef = useRef<ScrollView>(null);
  const offerRef = useRef<View>(null);
  const offset = useRef(0);
  /** A draft that comes back from the disk brings the card in too, but under nobody's finger. */
  const touchedSlot = useRef('');
  const drawn = useRef({ offerKind, room: 0 });

  useLayoutEffect(() => {
    const before = drawn.current;
    // React Native's stand-in views for Jest cannot be measured.
    const card = offerRef.current?.getBoundingClientRect?.();
    const room = card ? card.height + space.md : 0;
    drawn.current = { offerKind, room };
    if (slot !== touchedSlot.current) touchedSlot.current = '';
    if (!touchedSlot.current || (offerKind === 'recount') === (before.offerKind === 'recount')) return;
    scrollRef.current?.scrollTo({ y: Math.max(0, offset.current + room - before.room), animated: false });
  }, [slot, offerKind]);

  function onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
    offset.current = nativeEvent.contentOffset.y;
  }

  function noteTouch() {
    touchedSlot.current = slot;
    return false;
  }

  return { scrollRef, offerRef, onScroll, listHandlers: { onStartShouldSetResponderCapture: noteTouch } };
}
