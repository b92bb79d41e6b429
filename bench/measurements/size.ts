/*
 * Builds both subjects for web and Android and returns three rows that set `ours` beside `blank`.
 * Start scripts are read into memory because they are counted both raw and gzipped; for bytecode
 * the file sizes on disk are enough.
 */
import { readFileSync, statSync } from 'node:fs';
import { gzipSync } from 'node:zlib';
import { filesIn, startScriptsOf } from '../../scripts/exportApp';
import type { Bench, Measurement } from '../createBench';

/**
 * Divides by 1000, not 1024: files of 1500 and 500 bytes give 2. No files give 0.
 */
const kilobytes = (sizes: number[]) => sizes.reduce((sum, size) => sum + size, 0) / 1000;

async function sizesOf(bench: Bench, subject: 'ours' | 'blank') {
  const web = await bench.build(subject, 'web');
  const scripts = startScriptsOf(web).map((file) => readFileSync(file));
  const bytecode = filesIn(await bench.build(subject, 'android'), '.hbc');
  return {
    unpacked: kilobytes(scripts.map(({ length }) => length)),
    zipped: kilobytes(scripts.map((script) => gzipSync(script).length)),
    android: kilobytes(bytecode.map((file) => statSync(file).size)),
  };
}

export const measure: Measurement = async (bench) => {
  const ours = await sizesOf(bench, 'ours');
  const blank = await sizesOf(bench, 'blank');
  return [
    { name: 'Browser’s first load', unit: 'kB', value: ours.unpacked, beside: blank.unpacked },
    { name: 'The same, zipped', unit: 'kB', value: ours.zipped, beside: blank.zipped },
    { name: 'Android bytecode', unit: 'kB', value: ours.android, beside: blank.android },
  ];
};
