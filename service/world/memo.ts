const MOST_RESULTS = 2000;

/**
 * Keeps the results of a pure function of plain data beyond the life of a world: generated tests make
 * thousands of worlds, and would spend most of their time cooking the same week. Results must not be altered.
 */
export function memoized<Inputs extends unknown[], Result extends object>(
  compute: (...inputs: Inputs) => Result,
) {
  const results = new Map<string, Result>();
  return (...inputs: Inputs): Result => {
    const key = JSON.stringify(inputs);
    const result = results.get(key) ?? compute(...inputs);
    if (results.size >= MOST_RESULTS) results.clear();
    results.set(key, result);
    return result;
  };
}
