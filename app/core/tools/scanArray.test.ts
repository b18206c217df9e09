/*
 * Runs one table of ranges through both scanners, so that they must agree on which items lie in
 * range.
 */
import { expect, it } from 'vitest';
import { sampleArray, scanArray, type ScanOptions } from './scanArray';

it.each<[ScanOptions, visited: number[]]>([
  [{}, [0, 1, 2, 3, 4, 5, 6, 7]],
  [{ start: 5, end: 3 }, []],
  [{ start: -2, end: 99, ratio: 0.25 }, [0, 1]],
  [{ start: 2.9, end: 5.9, dir: 'rev' }, [4, 3, 2]],
])('with %j it looks at %j', (options, expected) => {
  const items = [0, 1, 2, 3, 4, 5, 6, 7];
  const visited: number[] = [];
  // The callback returns undefined, so the scan never stops early and visits the whole range.
  expect(scanArray(items)((item) => void visited.push(item), options)).toBe(false);
  expect(visited).toEqual(expected);
  expect(sampleArray(items)((item) => expected.includes(item), options)).toBe(expected.length > 0);
});
