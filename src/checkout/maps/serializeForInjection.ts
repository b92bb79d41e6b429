const UNSAFE = /[<>&\u2028\u2029]/g;

/** JSON that can stand in a page's script: no text in it can end the script or the page's markup. */
export const serializeForInjection = (value: unknown): string =>
  JSON.stringify(value).replace(
    UNSAFE,
    (character) => `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );

/** A call of an operation that the page offers. A page that doesn't offer any ignores it. */
export const callIntoPage = (target: string, operation: string, values: unknown[]): string =>
  `window.${target} && window.${target}.${operation}(${values.map(serializeForInjection).join(',')}); true;`;
