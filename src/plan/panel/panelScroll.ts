import type { PlanTabState } from '../state/planTabState';

type ScrollRequest = NonNullable<PlanTabState['scrollRequest']>;

const AFTER_LAYOUT_MS = 30;
/** A link opens a day while the screen is still filling, so the place it scrolls to may move. */
const AFTER_LINK_MS = [80, 250, 600];
const LOOK_EVERY_MS = 70;
const LAST_ATTEMPT = 8;
/** Tops are measured within the card; this scrolls past as much of the header as leaves the days in sight. */
const PANEL_SHIFT = 200;
const ROW_SHIFT = -24;

/** Brings the window of an opened day into view, once the screen knows where it stands. */
export function createPanelScroll(scrollTo: (y: number) => void) {
  const rowTops = new Map<string, number>();
  // Kept apart from the row's top, because a window may report its layout before its row does.
  const topsInRow = new Map<string, number>();
  let awaitedYmd: string | null = null;
  let headerHeight = 0;

  function scrollToExpandedDayPanel(ymd: string, attempt = 0) {
    setTimeout(() => {
      const rowTop = rowTops.get(ymd);
      const topInRow = topsInRow.get(ymd);
      if (topInRow !== undefined) scrollTo(Math.max(headerHeight, (rowTop ?? 0) + topInRow + PANEL_SHIFT));
      else if (attempt < LAST_ATTEMPT) scrollToExpandedDayPanel(ymd, attempt + 1);
      else if (rowTop !== undefined) scrollTo(Math.max(0, rowTop + ROW_SHIFT));
    }, LOOK_EVERY_MS);
  }

  const scrollAfter = (delayMs: number, ymd: string) =>
    setTimeout(() => scrollToExpandedDayPanel(ymd), delayMs);

  return {
    request({ ymd, cause }: ScrollRequest) {
      awaitedYmd = ymd;
      if (cause === 'link') AFTER_LINK_MS.forEach((delayMs) => scrollAfter(delayMs, ymd));
      else topsInRow.delete(ymd);
    },

    /** Large text or a notice makes the header so tall that the usual shift would stop short of the days. */
    noteHeaderHeight(height: number) {
      headerHeight = height;
    },

    noteRowTop(ymds: readonly string[], top: number) {
      for (const ymd of ymds) rowTops.set(ymd, top);
    },

    notePanelTop(ymd: string, topInRow: number) {
      topsInRow.set(ymd, topInRow);
      if (ymd !== awaitedYmd) return;
      awaitedYmd = null;
      scrollAfter(AFTER_LAYOUT_MS, ymd);
    },
  };
}
