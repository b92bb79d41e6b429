/** The map's own units. The figure's top left corner lies at (`artX`, `artY`). */
export const BODY_MAP = { width: 1200, height: 1850, artX: 150, artY: 28 } as const;

/** In the figure's units. (`x`, `y`) is where a band's dot sits and its leader line starts. */
export const BODY_BANDS = [
  { key: 'neck', label: 'Шея', path: 'M390 265 C416 281 478 282 505 265', x: 505, y: 265 },
  {
    key: 'biceps',
    label: 'Бицепс',
    path: 'M196 278 C178 300 169 332 173 359 C177 382 190 401 210 410',
    x: 172,
    y: 344,
  },
  { key: 'chest', label: 'Грудь', path: 'M260 439 C366 464 530 464 618 441', x: 618, y: 441 },
  { key: 'waist', label: 'Талия', path: 'M333 654 Q447 684 570 656', x: 570, y: 656 },
  { key: 'hips', label: 'Бёдра', path: 'M296 822 Q447 861 598 822', x: 598, y: 822 },
] as const;

export type BodyBand = (typeof BODY_BANDS)[number];

/** As the member typed it, or a number. */
export type BodyValue = string | number | null | undefined;

/** Girths in centimetres. */
export type BodyValues = Partial<Record<BodyBand['key'], BodyValue>>;

export const NO_VALUE = '—';
export const LABEL_HEIGHT = 43;
const LABEL_GAP = 4;

export const bodyMapHeight = (width: number) => (width * BODY_MAP.height) / BODY_MAP.width;

/** The value as it was typed if it is a number above zero, else a dash. */
export function displayBodyValue(value: BodyValue): string {
  const text = String(value ?? '').trim();
  const number = Number(text.replace(',', '.'));
  return Number.isFinite(number) && number > 0 ? text : NO_VALUE;
}

/** The biceps' label stands at the left; the others at the right, pushed down where they would overlap. */
export function bodyLabelPositions(width: number) {
  const scale = width / BODY_MAP.width;
  let lowest = 0;
  return BODY_BANDS.map((band) => {
    const left = band.key === 'biceps';
    const anchorX = (BODY_MAP.artX + band.x) * scale;
    const anchorY = (BODY_MAP.artY + band.y) * scale;
    const top = Math.max(6, anchorY - 21, left ? 0 : lowest + LABEL_GAP);
    if (!left) lowest = top + LABEL_HEIGHT;
    return { ...band, left, top, anchorX, anchorY };
  });
}
