/** There is one thread: whatever starts beside the first screen makes the member wait for what they came to see. */

const LONGEST_HOLD_MS = 1000;

let hold: Promise<void> = Promise.resolve();

/** For a screen that is reading what the phone holds. Gives the function to call once that is drawn. */
export function holdStartUpWork(): () => void {
  let release = () => {};
  hold = new Promise((resolve) => {
    const timer = setTimeout(resolve, LONGEST_HOLD_MS);
    release = () => {
      clearTimeout(timer);
      resolve();
    };
  });
  return release;
}

/** At once when no screen has asked for a head start. */
export function afterFirstDrawing(): Promise<void> {
  return hold;
}
