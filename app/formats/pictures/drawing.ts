import type { Pen } from '@platform/canvas/Canvas';
import type { PictureSize } from './svgText';

/** An element of a stored drawing, with its attributes as they are written. */
export interface Shape {
  readonly name: string;
  readonly attributes: Readonly<Record<string, string>>;
}

/** A stored drawing, read for painting. */
export interface Drawing extends PictureSize {
  readonly preserveAspectRatio: string;
  readonly shapes: readonly Shape[];
}

const ATTRIBUTES = String.raw`((?:\s+[\w:-]+="[^"<]*")*)\s*`;
const ROOT = new RegExp(`^\\s*<svg${ATTRIBUTES}>`);
const SHAPE = new RegExp(String.raw`\s*<(\w+)${ATTRIBUTES}(?:/>|></\1>)`, 'y');
const END = /\s*<\/svg>/iy;
const COMMAND = /([ML]?)\s*(-?[\d.]+(?:e[-+]?\d+)?)[\s,]+(-?[\d.]+(?:e[-+]?\d+)?)/g;

/**
 * Returns null if the text is not a whole drawing of ours. What follows the end is ignored: a drawing that was written
 * over a longer one may still be followed by the end of that one.
 */
export function readDrawing(svg: string): Drawing | null {
  const root = ROOT.exec(svg);
  if (!root) return null;
  const { viewBox = '', preserveAspectRatio = '' } = attributesOf(root[1]!);
  const [, , width = 0, height = 0] = viewBox.split(' ').map(Number);
  const shapes: Shape[] = [];
  SHAPE.lastIndex = END.lastIndex = root[0].length;
  for (let shape = SHAPE.exec(svg); shape; shape = SHAPE.exec(svg)) {
    shapes.push({ name: shape[1]!, attributes: attributesOf(shape[2]!) });
    END.lastIndex = SHAPE.lastIndex;
  }
  return width > 0 && height > 0 && END.test(svg) ? { width, height, preserveAspectRatio, shapes } : null;
}

const attributesOf = (text: string) =>
  Object.fromEntries([...text.matchAll(/([\w:-]+)="([^"]*)"/g)].map(([, name, value]) => [name, value!]));

/** As in "xMinYMid meet". */
const SHARES: Readonly<Record<string, number>> = { Min: 0, Mid: 0.5, Max: 1 };

/** Paints the drawing into a place of the given size. Only charts take the caller's aspect: a track is never stretched. */
export function paintDrawing(pen: Pen, drawing: Drawing, place: PictureSize, chartAspect = 'none'): void {
  const { width, height, preserveAspectRatio, shapes } = drawing;
  const aspect = preserveAspectRatio === 'none' ? chartAspect : preserveAspectRatio;
  const [x, y] = [place.width / width, place.height / height];
  if (aspect === 'none') pen.scale(x, y);
  else {
    const scale = Math.min(x, y);
    const [, across = 'Mid', down = 'Mid'] = /^x(M..)Y(M..)/.exec(aspect) ?? [];
    pen.translate((place.width - width * scale) * SHARES[across]!, (place.height - height * scale) * SHARES[down]!);
    pen.scale(scale, scale);
  }
  for (const { name, attributes } of shapes) {
    pen.beginPath();
    trace(pen, name, attributes);
    const { fill = 'none', stroke = 'none' } = attributes;
    if (fill !== 'none') {
      pen.fillStyle = fill;
      pen.fill();
    }
    if (stroke !== 'none') {
      pen.strokeStyle = stroke;
      pen.lineWidth = Number.parseFloat(attributes.strokeWidth ?? attributes['stroke-width'] ?? '1');
      pen.lineJoin = (attributes['stroke-linejoin'] ?? 'miter') as CanvasLineJoin;
      pen.lineCap = (attributes['stroke-linecap'] ?? 'butt') as CanvasLineCap;
      pen.stroke();
    }
  }
}

function trace(pen: Pen, name: string, attributes: Shape['attributes']): void {
  const number = (attribute: string) => Number(attributes[attribute] ?? 0);
  if (name === 'rect') pen.rect(number('x'), number('y'), number('width'), number('height'));
  if (name === 'circle') pen.arc(number('cx'), number('cy'), number('r'), 0, 2 * Math.PI);
  const lines = (attributes.d ?? attributes.points ?? '').matchAll(COMMAND);
  let isFirst = true;
  for (const [, command, x, y] of lines) {
    if (command === 'M' || isFirst) pen.moveTo(Number(x), Number(y));
    else pen.lineTo(Number(x), Number(y));
    isFirst = false;
  }
}
