/*
 * Pins the exact text that charts and tracks are drawn as, and the canvas calls that a stored
 * drawing leads to. Most pictures measure 100 by 100, so that the expected coordinates can be
 * worked out by hand. The cases share only constant fixtures and do not depend on their order.
 */
import type { Pen } from '@platform/canvas/Canvas';
import { describe, expect, it } from 'vitest';
import { emptyDataPoint, type WorkoutDataPoint } from '../ride-file/CyclingData';
import { generateActivityLines, generateCourseDataLinepoints, generateWorkoutRecordLines } from './chartLines';
import { generateActivitySvg, generateSvg } from './chartSvg';
import { paintDrawing, readDrawing } from './drawing';
import { encodePolyline, generateTrackSvg, trackOf } from './track';

/**
 * Ticks count from 1, because a point is recorded at the end of its second. Readings that `at`
 * leaves out stay null.
 */
const seconds = (count: number, at: (ticks: number) => Partial<WorkoutDataPoint>) =>
  Array.from({ length: count }, (_, index) => ({ ...emptyDataPoint(index + 1), ...at(index + 1) }));
const size = { width: 100, height: 100 };
/**
 * The last point makes the course 200 seconds long, or half a pixel per second. 50 percent lies at
 * 100 - 25 = 75, and 200 percent at 0.
 */
const course = [
  { seconds: 0, ftpPercent: 50 },
  { seconds: 50, ftpPercent: 0 },
  { seconds: 200, ftpPercent: 200 },
];

describe('a chart', () => {
  it('puts the FTP at half height and bridges a stretch without a target', () => {
    expect(generateCourseDataLinepoints(100, 100, course)).toBe('0,75 100,0');
  });

  it('averages over a pixel without zeros, thins the line, and leaves a gap for a dropout', () => {
    // Tick 14 is tested apart, because `??` would turn a null from the table into 100. The 0 of
    // tick 11 passes through.
    const power = (ticks: number) => (ticks === 14 ? null : ({ 1: 100, 2: 300, 11: 0 }[ticks] ?? 100));
    const workoutData = seconds(16, (ticks) => ({ power: power(ticks) }));
    // A pixel spans 2 seconds, so tick 2 averages 100 and 300 to 200 watts, the FTP, at y 50. Tick
    // 12 is the tenth segment after it and the next one kept; the 0 before it does not count, so
    // it stays at 100 watts and y 75. The dropout at tick 14 makes tick 15 start anew with M.
    expect(generateWorkoutRecordLines({ ...size, workoutData, ftp: 200, durationSeconds: 200 })).toEqual({
      power: 'M0.5 75 L1 50 L6 75 M7.5 75',
      heartRate: '',
      targetPower: '',
    });
  });

  it('scales an activity by its own means', () => {
    const workoutData = seconds(11, () => ({ speed: 12, heartRate: 100 }));
    // Speed equals its own mean and lies at half height, while 100 beats on the fixed scale of 200
    // lie at 75. Of 11 segments the first and the eleventh are kept. Power has no mean, so its
    // path is empty.
    expect(generateActivityLines({ ...size, workoutData, durationSeconds: 100 })).toEqual({
      speed: 'L1 50 L11 50',
      heartRate: 'L1 75 L11 75',
      power: '',
    });
  });

  it('is stored in its fixed form', () => {
    const workoutData = seconds(1, () => ({ power: 200, targetPower: 100, heartRate: 120 }));
    const line = (color: string, y: number) =>
      `<path stroke="${color}" strokeWidth="3px" style="fill-opacity:0" stroke-linejoin="bevel" d="M0.5 ${y}"></path>`;
    // Splits before each opening tag only, so a closing tag stays with its element and the last
    // entry also ends the root.
    expect(generateSvg({ sparseCourseData: course, workoutData }, 200, size).split(/(?<=>)(?=<[^/])/)).toEqual([
      '<svg width="100px" height="100px" preserveAspectRatio="none" viewBox="0 0 100 100" xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink">',
      '<rect fill="#151515" x="0" y="0" width="100" height="100"></rect>',
      '<polygon fill="#151515" points="0 0 100 0 100 100 0 100"></polygon>',
      '<polyline stroke="#27A9E0" stroke-linejoin="bevel" points="0,75 100,0"></polyline>',
      '<path d="M0,50 L100,50" stroke="#FFFFFF"></path>',
      '<polygon fill="#27A9E0" points="100,100 0,100 0,75 100,0"></polygon>',
      line('#ff0000', 70),
      line('#90ee90', 75),
      `${line('#ffff4d', 50)}</svg>`,
    ]);
  });
});

// Each case brings a divisor down to 0: the duration, the course length, the FTP or the extent of
// the track.
it.each([
  ['no data', () => generateActivitySvg({ sparseCourseData: [], workoutData: [] }, size)],
  ['no course', () => generateSvg({ sparseCourseData: [], workoutData: seconds(5, () => ({ power: 9 })) }, 200, size)],
  ['no FTP', () => generateSvg({ sparseCourseData: course, workoutData: seconds(5, () => ({ power: 9 })) }, 0, size)],
  ['a single position', () => generateTrackSvg([{ latitude: 60, longitude: 10 }], size)],
])('draws only finite numbers with %s', (_, draw) => expect(draw()).not.toMatch(/NaN|Infinity/));

describe('a track', () => {
  // 2500 positions need a step of 3, which keeps 834. The two without a fix must go before the
  // step is computed: 1002 would give a step of 2 and halve the second case.
  it.each([
    [2500, 834],
    [1000, 1000],
    [0, 0],
  ])('of %i positions keeps %i', (count, kept) => {
    const noFix = [
      { latitude: 0, longitude: 10 },
      { latitude: null, longitude: null },
    ];
    expect(trackOf([...noFix, ...seconds(count, () => ({ latitude: 60, longitude: 10 }))])).toHaveLength(kept);
  });

  it('is encoded for a map service', () => {
    const track = [
      { latitude: 38.5, longitude: -120.2 },
      { latitude: 40.7, longitude: -120.95 },
      { latitude: 43.252, longitude: -126.453 },
    ];
    // After the first position, each number is the difference from the position before, in steps
    // of 1e-5 degrees: here 220000 and -75000 for the second.
    expect(encodePolyline(track)).toBe('_p~iF~ps|U_ulLnnqC_mqNvxq`@');
  });

  it('keeps its shape far north and across the date line', () => {
    const track = [
      { latitude: 60, longitude: 179.9 },
      { latitude: 60, longitude: -179.9 },
      { latitude: 60.1, longitude: -179.9 },
    ];
    // At 60 degrees north a degree of longitude is half as wide, so 0.2 degrees east match 0.1
    // degrees north. Both fill the 76 pixels between the margins, from 12 to 88.
    expect(generateTrackSvg(track, size)).toContain('points="12,88 88,88 88,12"');
  });
});

describe('a stored drawing', () => {
  const end = '<path d="M1 2 L3 4"></path></svg>';
  const whole = `<svg preserveAspectRatio="none" viewBox="0 0 100 50">${end}`;

  // Null stands for a text that is refused as a whole, not for a drawing without shapes.
  it.each([
    ['whole', whole, 1],
    ['written over a longer one', `${whole}5 1.2"></path></SVG>`, 1],
    ['cut off', whole.slice(0, -3), null],
    ['broken in its middle', whole.replace('></path>', ''), null],
    ['without a size', whole.replace('viewBox', 'box'), null],
  ])('that is %s', (_, text, shapes) => expect(readDrawing(text)?.shapes.length ?? null).toBe(shapes));

  // The place is 50 by 20 for a drawing of 100 by 50, which gives factors of 0.5 and 0.4. Keeping
  // the shape takes the smaller one and leaves 10 pixels across: all go to the left for xMax, half
  // for xMid.
  it.each([
    ['a chart fills its place', 'none', undefined, 'scale 0.5 0.4'],
    ['a chart keeps its shape where asked', 'none', 'xMaxYMin meet', 'translate 10 0; scale 0.4 0.4'],
    ['a track always does', 'xMidYMid meet', 'none', 'translate 5 0; scale 0.4 0.4'],
  ])('is painted: %s', (_, stored, asked, placing) => {
    const calls: string[] = [];
    // Records every method call and every assignment in one list, so that their order is checked
    // too.
    const pen = new Proxy({} as Pen, {
      get:
        (_target, name) =>
        (...args: number[]) =>
          void calls.push([name, ...args].join(' ')),
      // The trap must return true, or the assignment throws in strict mode; the new length is
      // always above 0.
      set: (_target, name, value) => calls.push(`${String(name)} = ${value}`) > 0,
    });
    // Covers points without a command, where the first becomes a move, a number with an exponent,
    // and a second M within a path.
    const shapes =
      '<polygon fill="#27A9E0" points="1,2 3,4.5"></polygon>' +
      '<path stroke="#ff0000" strokeWidth="3px" stroke-linejoin="bevel" d="M0 9 L1e-7 -2 M5 6"></path>';
    const svg = `<svg preserveAspectRatio="${stored}" viewBox="0 0 100 50">${shapes}</svg>`;
    paintDrawing(pen, readDrawing(svg)!, { width: 50, height: 20 }, asked);
    expect(calls.join('; ')).toBe(
      [
        placing,
        'beginPath; moveTo 1 2; lineTo 3 4.5; fillStyle = #27A9E0; fill',
        'beginPath; moveTo 0 9; lineTo 1e-7 -2; moveTo 5 6',
        'strokeStyle = #ff0000; lineWidth = 3; lineJoin = bevel; lineCap = butt; stroke',
      ].join('; '),
    );
  });
});
