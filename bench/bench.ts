// npm run bench -- [--no-build] [names of files in bench/measurements]
import { readdirSync } from 'node:fs';
import { basename, join } from 'node:path';
import { PHONE } from '../e2e/support/phone';
import { createBench, type Measurement } from './createBench';
import { printTable, type Row } from './rows';

const FOLDER = join(__dirname, 'measurements');

async function runBench(args: string[]) {
  const wanted = args.filter((arg) => arg !== '--no-build');
  const known = readdirSync(FOLDER).map((file) => basename(file, '.ts'));
  const unknown = wanted.find((name) => !known.includes(name));
  if (unknown) throw new Error(`There is no measurement "${unknown}". There are: ${known.join(', ')}.`);

  process.env.TZ = PHONE.timezoneId;
  const bench = await createBench({ mayBuild: !args.includes('--no-build') });
  const rows: Row[] = [];
  for (const name of wanted.length > 0 ? wanted : known) {
    const startedMs = performance.now();
    try {
      const { measure }: { measure: Measurement } = await import(join(FOLDER, `${name}.ts`));
      rows.push(...(await measure(bench)));
      console.log(`Measured ${name} in ${Math.round((performance.now() - startedMs) / 1000)} s.`);
    } catch (error) {
      console.error(`Could not measure ${name}:`, error);
      process.exitCode = 1;
    }
  }
  await bench.end();
  if (rows.length > 0) printTable(rows);
}

void runBench(process.argv.slice(2));
