import AxeBuilder from '@axe-core/playwright';
import { expect, type Locator, type Page } from '@playwright/test';
import { PHONE, SMALL_VIEWPORT } from './phone';

interface ScreenCheck {
  /** The first real row and the main action: on the small phone they must show whole, without scrolling. */
  inSight?: Locator[];
  /** The texts that are limited to a number of lines on purpose. */
  mayBeShortened?: RegExp;
}

/**
 * The one check of what is on the screen now: it is accessible and its text fits, on the usual phone and the small
 * one, at ordinary and at doubled text size. The phone is left as it was found.
 */
export async function checkScreen(page: Page, { inSight = [], mayBeShortened }: ScreenCheck = {}) {
  const viewport = page.viewportSize() ?? PHONE.viewport;
  const textSize = await page.evaluate(() => document.documentElement.style.fontSize);

  async function lookAt(size: typeof viewport, percent: number) {
    await showAt(page, size, `${percent}%`);
    await expectTextFits(page, { mayBeShortened, where: `${size.width}×${size.height}, ${percent} %` });
  }

  await lookAt(SMALL_VIEWPORT, 100);
  for (const part of inSight)
    await expect(part, 'in sight on the small phone').toBeInViewport({ ratio: 0.99 });
  await lookAt(PHONE.viewport, 100);
  // Axe is the slow part, so it sees only the roomiest and the tightest form.
  await expectAccessible(page);
  await lookAt(PHONE.viewport, 200);
  await lookAt(SMALL_VIEWPORT, 200);
  await expectAccessible(page);
  await showAt(page, viewport, textSize);
}

/** Returns when the app has redrawn: a check made sooner would pass on the former layout. */
async function showAt(page: Page, viewport: typeof SMALL_VIEWPORT, textSize: string) {
  await page.setViewportSize(viewport);
  await page.evaluate(async (fontSize) => {
    document.documentElement.style.fontSize = fontSize;
    // A new observer reports in the next frame that is really drawn; animation frames go by the journey's clock.
    for (let frame = 0; frame < 3; frame += 1) {
      await new Promise((drawn) => {
        const observer = new ResizeObserver(() => {
          observer.disconnect();
          setTimeout(drawn);
        });
        observer.observe(document.documentElement);
      });
    }
  }, textSize);
}

/** No breach of WCAG 2.2 A and AA that axe can find in what is on the screen now. */
async function expectAccessible(page: Page) {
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

/** No text is cut off, shortened with "…" or sticks out of its box or of the screen. */
async function expectTextFits(page: Page, { mayBeShortened, where }: ScreenCheck & { where: string }) {
  const findMisfits = async () =>
    (await page.evaluate(findTextThatDoesNotFit)).filter(
      ({ text, fault }) => fault !== 'shortened' || !mayBeShortened?.test(text),
    );
  await expect.poll(findMisfits, { message: `text that does not fit at ${where}` }).toEqual([]);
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
