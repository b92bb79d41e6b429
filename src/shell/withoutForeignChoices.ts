/** What the app's own screens hand one another on the way to an order. */
const CHOICE = /(^|[?&])(rulesAccepted|retainedPickupPointsJson|selected\w*|userId)\b/;

const MOST_LAYERS = 9;

/**
 * The router decodes a link's values several times over, and takes a name out of the middle of one that held an encoded
 * "&". Null for a text under more layers than an honest link has.
 */
function unwrapped(pair: string): string | null {
  let text = pair;
  for (let layer = 0; layer < MOST_LAYERS; layer += 1) {
    const inner = text
      .replace(/[\t\n\r]/g, '')
      .replace(/%([0-7][\da-f])/gi, (_, code: string) => String.fromCharCode(parseInt(code, 16)));
    if (inner === text) return text;
    text = inner;
  }
  return null;
}

function isHarmless(pair: string): boolean {
  const text = unwrapped(pair);
  return text !== null && !CHOICE.test(text);
}

/**
 * A link from outside may open a screen, but not choose there for the member: it could show one address, send the
 * parcel to another, and accept the rules as well.
 */
export function withoutForeignChoices(link: string): string {
  const [, address = '', query = '', fragment = ''] = /^([^?#]*)(?:\?([^#]*))?([^]*)$/.exec(link) ?? [];
  const kept = query.split('&').filter(isHarmless);
  return address + (query && `?${kept.join('&')}`) + fragment;
}
