import { useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react';
import { pixelRatio } from '../device/dimensions';

/** Draws in points, whatever the density of the display. */
export type LinePen = Pick<
  CanvasRenderingContext2D,
  'beginPath' | 'moveTo' | 'lineTo' | 'stroke' | 'clearRect' | 'strokeStyle' | 'lineWidth' | 'lineCap' | 'lineJoin'
>;
export type Pen = LinePen &
  Pick<CanvasRenderingContext2D, 'rect' | 'arc' | 'fill' | 'fillStyle' | 'translate' | 'scale'>;

interface CanvasProps {
  readonly width: number;
  readonly height: number;
  /**
   * Paints on the blank canvas, and may go on until the function that it returns is called. It runs again when it is
   * replaced and whenever the canvas has lost its picture.
   */
  readonly paint: (pen: Pen) => (() => void) | void;
  /**
   * For a picture that is painted once. The browser then keeps it in ordinary memory, because many canvases on the
   * graphics processor would burden a phone.
   */
  readonly isStill?: boolean;
}

/** A transparent drawing surface in the top left corner of its parent, with one pixel for each pixel of the display. */
export function Canvas({ width, height, paint, isStill = false }: CanvasProps) {
  const element = useRef<HTMLCanvasElement>(null);
  const ratio = useSyncExternalStore(onPixelRatioChange, pixelRatio);
  const [losses, setLosses] = useState(0);
  const columns = Math.round(width * ratio);
  const rows = Math.round(height * ratio);

  // A phone that is short of memory takes the picture away from a hidden page.
  useLayoutEffect(() => {
    const canvas = element.current;
    const count = () => setLosses((before) => before + 1);
    canvas?.addEventListener('contextrestored', count);
    return () => canvas?.removeEventListener('contextrestored', count);
  }, []);

  useLayoutEffect(() => {
    const context = element.current?.getContext('2d', { willReadFrequently: isStill });
    context?.reset();
    context?.scale(ratio, ratio);
    return context ? paint(context) : undefined;
  }, [paint, isStill, columns, rows, ratio, losses]);

  const style = { position: 'absolute', width: columns / ratio, height: rows / ratio, pointerEvents: 'none' } as const;
  return <canvas ref={element} width={columns} height={rows} style={style} aria-hidden />;
}

/** The ratio changes when the rider zooms, or moves the window to another display. */
function onPixelRatioChange(listener: () => void): () => void {
  const stop = new AbortController();
  const watch = () =>
    globalThis.matchMedia?.(`(resolution: ${pixelRatio()}dppx)`).addEventListener(
      'change',
      () => {
        watch();
        listener();
      },
      { once: true, signal: stop.signal },
    );
  watch();
  return () => stop.abort();
}
