/*
 * Guards the palette's legibility by computing contrast ratios from relative luminance. It checks
 * the order of the greys, then text on surfaces, marks on their backgrounds and white text on
 * coloured faces.
 */
import { expect, test } from 'vitest';
import { type ColorName, colors, relativeLuminance } from './colors';

const luminance = (name: ColorName) => relativeLuminance(colors[name]);

function contrast(a: ColorName, b: ColorName): number {
  // Sorting makes the order of the arguments irrelevant and keeps the ratio at 1 or above.
  const [dark, light] = [luminance(a), luminance(b)].sort((x, y) => x - y) as [number, number];
  return (light + 0.05) / (dark + 0.05);
}

const greys = Array.from({ length: 15 }, (_, index) => `grey${index + 1}` as ColorName);

test('the greys run from the darkest to the lightest', () => {
  const ramp = greys.map(luminance);
  // Sorts a copy, since `sort` works in place and would otherwise compare the ramp with itself.
  expect(ramp).toEqual([...ramp].sort((a, b) => a - b));
});

/**
 * Texts start at `grey7` and surfaces end at `grey5`; `grey6` is in neither list.
 */
const texts: ColorName[] = [...greys.slice(6), 'white', 'red2', 'red3', 'red4', 'green1', 'green3', 'blue4', 'yellow2'];
const surfaces = greys.slice(0, 5);

test.each(surfaces.flatMap((surface) => texts.map((text) => [text, surface] as const)))(
  '%s is legible on %s',
  (text, surface) => {
    expect(contrast(text, surface)).toBeGreaterThanOrEqual(4.5);
  },
);

test.each([
  ['a frame', 'grey6', 'grey3'],
  ['progress', 'green1', 'grey6'],
  ['what is chosen', 'red2', 'grey5'],
] as const)('%s stands out: %s on %s', (_what, mark, surface) => {
  expect(contrast(mark, surface)).toBeGreaterThanOrEqual(3);
});

test.each(['red', 'green', 'blue', 'error', 'temp'] as const)('white text is legible on %s', (face) => {
  expect(contrast('white', face)).toBeGreaterThanOrEqual(4.5);
});
