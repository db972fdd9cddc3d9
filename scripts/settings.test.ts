import { readFileSync } from 'node:fs';
import { parseEnv } from 'node:util';
import { expect, test } from 'vitest';
import { checkServers } from './settings.mjs';

const read = (path: string) => readFileSync(new URL(path, import.meta.url), 'utf8');
const defaults = parseEnv(read('../.env.example'));
const examples = read('../README.md').matchAll(/```\n(\w+_BLOCKBOOK=[^`]*)```/g);
const [onThisMachine, wholeSet] = [...examples].map(([, lines]) => parseEnv(lines ?? ''));

test('real chains stand beside no play money', () => {
  const check = (changes?: object) => () => checkServers({ ...defaults, ...changes });
  expect(check()).not.toThrow();
  expect(check(onThisMachine)).not.toThrow();
  expect(check({ XRP_NODE: 'http://[::1]:5005' })).not.toThrow();
  expect(check(wholeSet)).not.toThrow();
  for (const name of Object.keys(wholeSet ?? {})) {
    expect(check({ ...wholeSet, [name]: defaults[name] }), name).toThrow(new RegExp(`^${name}$`, 'm'));
  }
});
