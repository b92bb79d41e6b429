// npm run bench -- [names of files in bench/measurements]
import { readdirSync } from 'node:fs';
import { basename, join } from 'node:path';
import { PHONE } from '../e2e/support/phone';
import { createBench, type Measurement, type Row } from './createBench';

const FOLDER = join(__dirname, 'measurements');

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

function printTable(rows: Row[]) {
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

async function runBench(wanted: string[]) {
  const known = readdirSync(FOLDER).map((file) => basename(file, '.ts'));
  const unknown = wanted.find((name) => !known.includes(name));
  if (unknown) throw new Error(`There is no measurement "${unknown}". There are: ${known.join(', ')}.`);

  process.env.TZ = PHONE.timezoneId;
  const bench = await createBench();
  const rows: Row[] = [];
  try {
    for (const name of wanted.length > 0 ? wanted : known) {
      console.log(`Measuring ${name}…`);
      const { measure }: { measure: Measurement } = await import(join(FOLDER, `${name}.ts`));
      rows.push(...(await measure(bench)));
    }
  } finally {
    await bench.end();
    if (rows.length > 0) printTable(rows);
  }
}

void runBench(process.argv.slice(2));
