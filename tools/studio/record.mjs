#!/usr/bin/env node
// record.mjs MODEL RECORDINGS [TAKE] <LINES
// Records each line that has no file in RECORDINGS; with a TAKE (1, 2), it records all anew in
// another way. A row of LINES has a speaker, "slow" or nothing, and the text, with tabs between.
// A row of RECORDINGS/lines.tsv has these three, the file, and its sounds with their ends.
import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { dirname, join } from 'node:path';
import { Worker, isMainThread, parentPort, workerData } from 'node:worker_threads';
import { Studio, speakers } from './voice.mjs';

if (!isMainThread) {
  await record(workerData);
} else {
  await main(...process.argv.slice(2)).catch((error) => {
    console.error(`record.mjs: ${error.message}`);
    process.exit(1);
  });
}

async function main(model, folder, take) {
  if (!folder) throw new Error('usage: MODEL RECORDINGS [TAKE] <LINES');
  const list = join(folder, 'lines.tsv');
  const recorded = new Map(rows(existsSync(list) ? readFileSync(list, 'utf8') : '').map((row) => [key(row), row]));
  const files = new Set([...recorded.values()].map((row) => row[3]));
  const wanted = rows(readFileSync(0, 'utf8')).filter((row) => {
    const file = recorded.get(key(row))?.[3];
    if (take || !file || !existsSync(join(folder, file))) return true;
    console.error(`${file} stays as it is, but the build can't read it`);  // somebody's own
    return false;
  });
  for (const row of wanted) {
    if (!speakers[row[0]]) throw new Error(`${row[0]} is no speaker`);
    row[3] = recorded.get(key(row))?.[3] ?? newName(row, files);
    files.add(row[3]);
  }

  let [next, done] = [0, 0];
  const most = Number(process.env.CMAKE_BUILD_PARALLEL_LEVEL ?? availableParallelism());
  await Promise.all(Array.from({ length: Math.min(wanted.length, most) }, () =>
    new Promise((resolve, reject) => {
      const worker = new Worker(new URL(import.meta.url), { workerData: { model, folder, take } });
      worker.on('error', reject);
      worker.on('exit', resolve);
      worker.on('message', (row) => {
        if (row) {
          recorded.set(key(row), row);
          process.stderr.write(`\r${++done} of ${wanted.length} lines${done === wanted.length ? '\n' : ''}`);
        }
        worker.postMessage(wanted[next++] ?? null);
      });
    })));
  const all = [...recorded.values()].map((row) => row.join('\t')).sort();
  writeFileSync(`${list}.new`, all.join('\n') + '\n');
  renameSync(`${list}.new`, list);
}

async function record({ model, folder, take }) {
  const studio = await Studio.open(model);
  parentPort.on('message', async (row) => {
    if (!row) return parentPort.close();
    const [speaker, manner, text, file] = row;
    const speech = await studio.speak(text, speaker, { slow: manner === 'slow', take: Number(take ?? 0) });
    encode(speech, join(folder, file));
    parentPort.postMessage([speaker, manner, text, file,
      speech.times.map(({ sound, end }) => `${sound}:${end.toFixed(3)}`).join(' ')]);
  });
  parentPort.postMessage(null);
}

function rows(text) {
  return text.split('\n').filter(Boolean).map((row) => row.split('\t'));
}

function key([speaker, manner, text]) {
  return [speaker, manner, text].join('\t');
}

function newName([speaker, manner, text], files) {
  const words = text.toLowerCase().replace(/['’]/g, '').replace(/[^a-z0-9]+/g, '-').replace(/^-|-$/g, '');
  const name = `${speaker}${manner && '-' + manner}/${words.slice(0, 60).replace(/-$/, '') || 'line'}`;
  let file = `${name}.ogg`;
  for (let count = 2; files.has(file); ++count) file = `${name}-${count}.ogg`;
  return file;
}

function encode({ samples, sampleRate, tempo = 1 }, file) {
  const gain = 0.8 / samples.reduce((peak, sample) => Math.max(peak, Math.abs(sample)), 0.01);
  const even = samples.map((sample) => sample * gain);
  mkdirSync(dirname(file), { recursive: true });
  const { status, stderr, error } = spawnSync('ffmpeg', [
    '-v', 'error', '-y', '-f', 'f32le', '-ar', sampleRate, '-ac', 1, '-i', '-',
    ...(tempo === 1 ? [] : ['-af', `atempo=${tempo}`]),
    '-ar', 24_000, '-c:a', 'libopus', '-b:a', '40k', '-fflags', '+bitexact', '-flags:a', '+bitexact', file,
  ], { input: Buffer.from(even.buffer) });
  if (status !== 0) throw new Error(`ffmpeg could not write ${file}: ${error?.message ?? stderr}`);
}
