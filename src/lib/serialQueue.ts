/** Runs steps one after another. A step's failure reaches its caller and does not hold up the next. */
export function createSerialQueue() {
  let tail: Promise<unknown> = Promise.resolve();

  return {
    run<Result>(step: () => Result | Promise<Result>): Promise<Result> {
      const result = tail.then(step);
      tail = result.catch(() => {});
      return result;
    },
    /** Resolves once the steps queued so far have ended. */
    settled: (): Promise<void> => tail.then(() => {}),
  };
}
