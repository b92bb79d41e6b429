export function sameInputs(one: readonly unknown[], other: readonly unknown[] | undefined): boolean {
  return one.length === other?.length && one.every((value, index) => Object.is(value, other[index]));
}

/** Gives the last result again for as long as the arguments are the very same. */
export function memoize<Args extends unknown[], Result>(compute: (...args: Args) => Result) {
  let last: { args: Args; result: Result } | undefined;
  return (...args: Args): Result => {
    if (!last || !sameInputs(args, last.args)) last = { args, result: compute(...args) };
    return last.result;
  };
}
