let confirmedChanges = 0;

export function noteConfirmedChange() {
  confirmedChanges += 1;
}

/**
 * Grows with every change of the plan that the service confirms. An answer of GET /plan carries no revision, so
 * this is the only way to tell that one was asked for before a change and may lack it.
 */
export const countConfirmedChanges = () => confirmedChanges;
