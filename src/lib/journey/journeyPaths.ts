/** The first match wins: a delivery page under "more" is a checkout, not the menu. */
const SCREENS = [
  ['auth', /auth|login/],
  ['membership', /membership/],
  ['checkout', /checkout|confirm|delivery/],
  ['orders', /orders/],
  ['coaching', /coaching|trainer|research/],
  ['profile', /profile/],
  ['progress', /progress/],
  ['plan', /plan|strength/],
  ['supply', /supply|catalog/],
  ['today', /today/],
  ['menu', /more|menu/],
  ['welcome', /welcome|^\/$/],
] as const;

const PRODUCT_PATH = /^(?:\/\(tabs\))?\/supply\/([^/]+)\/(?:item|digital)\/([^/]+)\/?$/;
const PRODUCT_ID = /^[\w.:-]{1,128}$/;

export type JourneyScreen = (typeof SCREENS)[number][0] | 'other';

export interface ViewedProduct {
  program_id: string;
  product_id: string;
}

/** Only this coarse name leaves the phone; a path can hold ids. */
export function screenName(path: string): JourneyScreen {
  const bare = path.replace(/\?.*/s, '').replace(/\(tabs\)\/?/g, '');
  return SCREENS.find(([, pattern]) => pattern.test(bare))?.[0] ?? 'other';
}

export function productRoute(path: string): ViewedProduct | null {
  const [program_id, product_id] = PRODUCT_PATH.exec(path)?.slice(1).map(decodeId) ?? [];
  return program_id && product_id ? { program_id, product_id } : null;
}

function decodeId(segment: string): string | null {
  try {
    const id = decodeURIComponent(segment);
    return PRODUCT_ID.test(id) ? id : null;
  } catch {
    return null;
  }
}
