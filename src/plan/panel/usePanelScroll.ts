import { createRef, useLayoutEffect, useState } from 'react';
import type { ScrollView } from 'react-native';
import { reducedMotion } from '@/platform/reducedMotion';
import type { PlanTabState } from '../state/planTabState';
import { createPanelScroll } from './panelScroll';

export function usePanelScroll(scrollRequest: PlanTabState['scrollRequest']) {
  const [{ request, ...forScreen }] = useState(createForScrollView);

  // An ordinary effect could run after the new window has reported its layout, and would forget that.
  useLayoutEffect(() => {
    if (scrollRequest) request(scrollRequest);
  }, [scrollRequest, request]);

  return forScreen;
}

function createForScrollView() {
  const scrollRef = createRef<ScrollView>();
  const scrollTo = (y: number) => scrollRef.current?.scrollTo({ y, animated: !reducedMotion.get() });
  return { scrollRef, ...createPanelScroll(scrollTo) };
}
