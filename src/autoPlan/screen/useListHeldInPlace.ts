import { useLayoutEffect, useRef, useState } from 'react';
import type {
  LayoutChangeEvent,
  NativeScrollEvent,
  NativeSyntheticEvent,
  ScrollView,
  View,
} from 'react-native';
import { space } from '@/ui/theme';
import type { OfferCard } from '../offers/offerCard';

/** Between the offer card and the list. */
export const OFFER_GAP = space.sm;

/**
 * A meal's first edit brings the recount card in above the list, and would push the edited row out of sight and
 * another one's button under the finger. The page is scrolled by as much, and back when the card goes.
 */
export function useListHeldInPlace(slot: string, offerKind: OfferCard['kind'] | undefined) {
  const scrollRef = useRef<ScrollView>(null);
  const offerRef = useRef<View>(null);
  const offset = useRef(0);
  /** A draft that comes back from the disk brings the card in too, but under nobody's finger. */
  const touchedSlot = useRef('');
  const drawn = useRef({ offerKind, room: 0 });
  /** A phone scrolls within the page's old height until it has reported the new one. */
  const awaitedScroll = useRef<(() => void) | null>(null);
  const [resting, setResting] = useState({ slot, height: 0 });
  const hasRecount = offerKind === 'recount';

  useLayoutEffect(() => {
    const before = drawn.current;
    // React Native's stand-in views for Jest cannot be measured.
    const card = offerRef.current?.getBoundingClientRect?.();
    const room = card ? card.height + OFFER_GAP : 0;
    drawn.current = { offerKind, room };
    if (slot !== touchedSlot.current) touchedSlot.current = '';
    if (!touchedSlot.current || (offerKind === 'recount') === (before.offerKind === 'recount')) return;
    const y = Math.max(0, offset.current + room - before.room);
    awaitedScroll.current = () => scrollRef.current?.scrollTo({ y, animated: false });
    // A browser knows the new height already, and reports it only after it has drawn a frame.
    awaitedScroll.current();
  }, [slot, offerKind]);

  function onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
    offset.current = nativeEvent.contentOffset.y;
  }

  function onContentSizeChange() {
    awaitedScroll.current?.();
    awaitedScroll.current = null;
  }

  function noteTouch() {
    touchedSlot.current = slot;
    awaitedScroll.current = null;
    return false;
  }

  function onLayout({ nativeEvent }: LayoutChangeEvent) {
    if (!hasRecount) setResting({ slot, height: nativeEvent.layout.height });
  }

  return {
    offerRef,
    pageProps: { scrollRef, onScroll, onContentSizeChange },
    listProps: {
      onStartShouldSetResponderCapture: noteTouch,
      onLayout,
      // A short meal keeps the room it had down to the footer, or the page could not be scrolled far enough.
      style: { flexGrow: 1, minHeight: hasRecount && resting.slot === slot ? resting.height : 0 },
    },
    /** For what is about to be added at the page's very end, where it would open out of sight. */
    showEndWhenGrown() {
      awaitedScroll.current = () => scrollRef.current?.scrollToEnd();
    },
  };
}
