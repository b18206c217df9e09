import type { WorkoutDataPoint } from '../ride-file/CyclingData';
import { element, picture, type PictureSize } from './svgText';

export type TrackPoint = Pick<WorkoutDataPoint, 'latitude' | 'longitude'>;

export interface Position {
  readonly latitude: number;
  readonly longitude: number;
}

/** Keeps the address of a map request short, and a drawn track small. */
const MOST_POSITIONS = 1000;
const TRACK_COLOR = '#fd6844';
/** The share of the picture's height that stays free on each side. */
const MARGIN = 0.12;

/** The positions of a track, evenly thinned. A receiver without a fix reports 0. */
export function trackOf(points: readonly TrackPoint[]): Position[] {
  const known = points.flatMap(({ latitude, longitude }) => (latitude && longitude ? [{ latitude, longitude }] : []));
  const step = Math.ceil(known.length / MOST_POSITIONS);
  return known.filter((_, index) => index % step === 0);
}

/** The Encoded Polyline Algorithm Format, as map services read it. */
export function encodePolyline(track: readonly Position[]): string {
  const coordinates = track
    .flatMap(({ latitude, longitude }) => [latitude, longitude])
    .map((degrees) => Math.round(degrees * 1e5));
  return coordinates.map((value, index) => encodeDifference(value - (coordinates[index - 2] ?? 0))).join('');
}

function encodeDifference(difference: number): string {
  let rest = difference < 0 ? ~(difference << 1) : difference << 1;
  let text = '';
  for (; rest >= 0x20; rest >>= 5) text += String.fromCharCode((0x20 | (rest & 0x1f)) + 63);
  return text + String.fromCharCode(rest + 63);
}

/** Draws a track of at least one position without a map: north up, undistorted, with a dot at its start. */
export function generateTrackSvg(track: readonly Position[], size: PictureSize): string {
  const points = fitInto(size, flatten(track));
  const stroke = size.height / 40;
  const [startX, startY] = points[0]!;
  return picture(size, 'xMidYMid meet', [
    element('polyline', {
      fill: 'none',
      stroke: TRACK_COLOR,
      'stroke-width': stroke,
      'stroke-linejoin': 'round',
      'stroke-linecap': 'round',
      points: points.join(' '),
    }),
    element('circle', { fill: '#FFFFFF', cx: startX, cy: startY, r: stroke * 1.5 }),
  ]);
}

type Point = readonly [x: number, y: number];

/**
 * Over the distance of a ride the earth is flat enough. Longitudes count from the start, so that a track can cross the
 * date line.
 */
function flatten(track: readonly Position[]): Point[] {
  const start = track[0]!;
  const narrowing = Math.cos((start.latitude * Math.PI) / 180);
  return track.map(({ latitude, longitude }) => {
    const east = ((longitude - start.longitude + 540) % 360) - 180;
    return [east * narrowing, start.latitude - latitude];
  });
}

function fitInto({ width, height }: PictureSize, points: readonly Point[]): Point[] {
  const horizontal = extentOf(points.map(([x]) => x));
  const vertical = extentOf(points.map(([, y]) => y));
  const margins = 2 * MARGIN * height;
  const degreesPerPixel = Math.max(horizontal.length / (width - margins), vertical.length / (height - margins)) || 1;
  const place = (offset: number, side: number) => Number((side / 2 + offset / degreesPerPixel).toFixed(1));
  return points.map(([x, y]) => [place(x - horizontal.middle, width), place(y - vertical.middle, height)]);
}

function extentOf(values: readonly number[]) {
  const [least, most] = [Math.min(...values), Math.max(...values)];
  return { middle: (least + most) / 2, length: most - least };
}
