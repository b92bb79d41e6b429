import AxeBuilder from '@axe-core/playwright';
import { expect, type Page } from '@playwright/test';

/** No breach of WCAG 2.2 A and AA that axe can find in what is on the screen now. */
export async function expectAccessible(page: Page) {
  const findBreaches = async () => {
    const axe = new AxeBuilder({ page }).withTags(['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa']);
    // The usual mode opens a second tab for every check.
    const { violations } = await axe.setLegacyMode().analyze();
    return violations.flatMap(({ id, nodes }) =>
      nodes.map(({ html, failureSummary }) => `${id}: ${html.slice(0, 200)} ${failureSummary}`),
    );
  };
  // Polled, since text that is still fading in has too little contrast.
  await expect.poll(findBreaches, { message: 'accessibility' }).toEqual([]);
}

/**
 * No text is cut off, shortened with "…" or sticks out of its box or of the screen. `mayBeShortened` names the
 * texts that are limited to a number of lines on purpose.
 */
export async function expectTextFits(page: Page, { mayBeShortened }: { mayBeShortened?: RegExp } = {}) {
  const findMisfits = async () =>
    (await page.evaluate(findTextThatDoesNotFit)).filter(
      ({ text, fault }) => fault !== 'shortened' || !mayBeShortened?.test(text),
    );
  await expect.poll(findMisfits, { message: 'text that does not fit' }).toEqual([]);
}

export interface Misfit {
  text: string;
  fault: 'shortened' | 'cut off' | 'sticks out';
}

/** Runs in the page. */
export function findTextThatDoesNotFit(): Misfit[] {
  const isShown = (element: Element) =>
    element.checkVisibility({ opacityProperty: true, visibilityProperty: true });
  const fontSize = (element: Element) => parseFloat(getComputedStyle(element).fontSize);

  function faultOf(text: DOMRect, holder: Element): Misfit['fault'] | undefined {
    // A line's box is taller than its letters, so a tight line height hides nothing.
    const slack = { x: 1.5, y: fontSize(holder) / 4 };
    const scrolls = { x: false, y: false };
    let isPlacedFreely = false;

    for (let box: Element | null = holder; box; box = box.parentElement) {
      const style = getComputedStyle(box);
      if (style.display === 'inline' || style.display === 'contents') continue;
      scrolls.x ||= /auto|scroll/.test(style.overflowX);
      scrolls.y ||= /auto|scroll/.test(style.overflowY);
      const { left, right, top, bottom } = box.getBoundingClientRect();
      const outX = !scrolls.x && (text.left < left - slack.x || text.right > right + slack.x);
      const outY = !scrolls.y && (text.top < top - slack.y || text.bottom > bottom + slack.y);

      if ((outX && style.overflowX !== 'visible') || (outY && style.overflowY !== 'visible')) {
        return style.textOverflow === 'ellipsis' ? 'shortened' : 'cut off';
      }
      if ((outX || outY) && !isPlacedFreely) return 'sticks out';
      // A badge or an overlay may lie outside the box it hangs on.
      isPlacedFreely ||= /absolute|fixed/.test(style.position);
    }
    return undefined;
  }

  const misfits: Misfit[] = [];
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  const range = document.createRange();
  for (let node = texts.nextNode(); node; node = texts.nextNode()) {
    const text = node.textContent?.trim();
    if (!text || !node.parentElement || !isShown(node.parentElement)) continue;
    if (node.parentElement.closest('[data-testid="clipped-on-purpose"]')) continue;
    // Blanks at the end of a wrapped line hang outside the box, so each word is measured alone.
    for (const word of node.textContent?.matchAll(/\S+/g) ?? []) {
      range.setStart(node, word.index);
      range.setEnd(node, word.index + word[0].length);
      const place = range.getBoundingClientRect();
      const fault = place.width > 0 && faultOf(place, node.parentElement);
      if (!fault) continue;
      misfits.push({ text, fault });
      break;
    }
  }
  for (const input of document.querySelectorAll(
    'input:is([type=text], [type=email], [type=tel], :not([type]))',
  )) {
    if (isShown(input) && input.clientHeight < fontSize(input)) {
      misfits.push({ text: input.ariaLabel ?? 'a text field', fault: 'cut off' });
    }
  }
  return misfits;
}
