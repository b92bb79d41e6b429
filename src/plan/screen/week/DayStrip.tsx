import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { useTextScale } from '@/ui/textScale';
import { useReducedMotion } from '@/ui/useReducedMotion';
import type { PlanTabActions } from '../../state/planTabState';
import { cellWidthAt, DayCell } from './DayCell';
import type { DayCellValues } from './dayCells';

/** On the narrowest phone this leaves each day a finger's width. */
export const STRIP_MARGIN = 3;
/** So much of the days before the open one stays in sight: the cut cell shows that there are more. */
const CELLS_BEFORE = 1.6;

interface DayStripProps {
  cells: DayCellValues[];
  isCompleting: boolean;
  actions: PlanTabActions;
}

/** Seven cells side by side. With large text they no longer fit, and the strip scrolls. */
export function DayStrip({ cells, isCompleting, actions }: DayStripProps) {
  const strip = useRef<ScrollView>(null);
  const textScale = useTextScale();
  const still = useReducedMotion();
  const openPosition = cells.findIndex((cell) => cell.isExpanded);

  useEffect(() => {
    if (openPosition < 0 || textScale <= 1) return;
    const x = Math.max(0, openPosition - CELLS_BEFORE) * cellWidthAt(textScale);
    strip.current?.scrollTo({ x, animated: !still });
  }, [openPosition, textScale, still]);

  return (
    <ScrollView
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={styles.cells}
    >
      {cells.map((cell) => (
        <DayCell
          key={cell.id}
          {...cell}
          isCompleting={isCompleting}
          onPress={actions.pressDay}
          onComplete={actions.completeDay}
        />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({ cells: { flexGrow: 1, paddingHorizontal: STRIP_MARGIN } });
