export type Revisions = ReturnType<typeof createRevisions>;

/**
 * Phones refuse a revision below one they have seen. So this outlives a reset of the world, and begins at the
 * machine's time in milliseconds, which is above anything an earlier process gave out.
 */
export function createRevisions() {
  let highest = Date.now();
  return {
    /** Where a new stream of revisions begins. */
    start: () => ++highest,
    after(revision: number) {
      highest = Math.max(highest, revision + 1);
      return revision + 1;
    },
  };
}
