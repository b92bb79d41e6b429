/** The lines of the bench's table, with the targets that hold throughout the app. */

export interface Row {
  name: string;
  unit: 'ms' | 'kB' | 'timers';
  value: number;
  /** What the value is held against: the blank app, unless the name says otherwise. */
  beside?: number;
  target?: { ratio: number } | { value: number };
}

const within =
  (targetMs: number) =>
  (name: string, value: number): Row => ({ name, unit: 'ms', value, target: { value: targetMs } });

/** The effect of a tap. */
export const tapRow = within(100);
/** A screen opened with stored data. */
export const screenRow = within(500);
/** `doing` is "scrolling the plan", say. */
export const longestTaskRow = (doing: string, value: number) =>
  within(200)(`Longest task over 50 ms while ${doing}`, value);

const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? NaN;

/** Every round gives the same rows in the same order. */
export function medianRows(rounds: Row[][]): Row[] {
  return (rounds[0] ?? []).map((row, place) => {
    const of = (field: 'value' | 'beside') => median(rounds.map((rows) => rows[place]?.[field] ?? NaN));
    return { ...row, value: of('value'), beside: row.beside === undefined ? undefined : of('beside') };
  });
}

function cellsOf({ name, unit, value, beside, target }: Row): string[] {
  const amount = (figure: number) => `${figure.toFixed(figure < 10 ? 1 : 0)} ${unit}`;
  const ratio = value / (beside ?? NaN);
  const verdict = (limit: string, isMet: boolean) => `≤ ${limit} ${isMet ? 'met' : 'MISSED'}`;
  return [
    name,
    amount(value),
    ...(beside === undefined ? ['', ''] : [amount(beside), `${ratio.toFixed(2)}×`]),
    target && 'ratio' in target ? verdict(`${target.ratio}×`, ratio <= target.ratio) : '',
    target && 'value' in target ? verdict(amount(target.value), value <= target.value) : '',
  ];
}

export function printTable(rows: Row[]) {
  const lines = [['', 'Velmolab', 'beside', 'ratio', 'target'], ...rows.map(cellsOf)];
  const nameWidth = Math.max(...rows.map(({ name }) => name.length));
  console.log();
  for (const [name = '', value = '', beside = '', ratio = '', ...target] of lines) {
    const figures = [value, beside, ratio].map((figure) => figure.padStart(10)).join('');
    console.log(`${name.padEnd(nameWidth)}${figures}   ${target.join('')}`.trimEnd());
  }
  console.log(
    '\nMedians, with the processor slowed four times. "Beside" is a blank app unless the line says otherwise.',
  );
}
