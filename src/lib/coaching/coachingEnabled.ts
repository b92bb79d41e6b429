/** Switches the coaching area on or off for a whole build. */
export const coachingEnabled = true;
