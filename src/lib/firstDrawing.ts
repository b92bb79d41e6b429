/** There is one thread: whatever starts beside the first screen makes the member wait for what they came to see. */

const LONGEST_HOLD_MS = 1000;

let hold: Promise<void> | undefined;

/** For a screen that is reading what the phone holds. Gives the function to call once that is drawn. */
export function holdStartUpWork(): () => void {
  let release = () => {};
  const mine = new Promise<void>((resolve) => {
    const timer = setTimeout(() => release(), LONGEST_HOLD_MS);
    release = () => {
      clearTimeout(timer);
      if (hold === mine) hold = undefined;
      resolve();
    };
  });
  hold = mine;
  return release;
}

export const isStartUpHeld = () => hold !== undefined;

/** At once when no screen has asked for a head start. */
export function afterFirstDrawing(): Promise<void> {
  return hold ?? Promise.resolve();
}
