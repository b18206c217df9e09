/*
 * Runs a `DragArea` with a real service and fixed rectangles for views. Each case starts one drag,
 * moves it and ends it, then checks that it was reported once and left nothing behind.
 */
import { expect, test, vi } from 'vitest';
import { DragArea, type Measurable } from './DragArea';
import { DragDropService } from './DragDropService';

const at = (x: number, y: number, width: number, height: number): Measurable => ({
  getBoundingClientRect: () => ({ x, y, width, height }),
});

// Tuesday reaches from 0 to 100 across and from 100 to 200 down. Its edges count, so x = 100 is
// inside and x = 101 is not.
test.each([
  ['inside another zone', { x: 50, y: 150 }, 'drop', 'Tuesday'],
  ['on its far corner', { x: 100, y: 200 }, 'drop', 'Tuesday'],
  ['outside all zones', { x: 101, y: 150 }, 'drop', 'Monday'],
  ['over another zone, but cut off', { x: 50, y: 150 }, 'cancel', 'Monday'],
] as const)('an item let go %s', (_, finger, ending, expected) => {
  const [onStart, onEnd] = [vi.fn(), vi.fn()];
  const service = new DragDropService();
  const area = new DragArea(service, onStart, onEnd);
  area.addZone('Monday', at(0, 0, 100, 90));
  area.addZone('Tuesday', at(0, 100, 100, 100));
  // The call at the end removes the zone again. Were it still there, its width of 500 would catch
  // the finger at x = 101.
  area.addZone('Wednesday', at(0, 100, 500, 100))();

  area.start({ droppableId: 'Monday', draggableId: 'ramp' }, at(0, 10, 100, 20));
  area.moveTo(finger, { x: 0, y: 140 });
  // The item's rectangle is the one measured at the start; the move does not change it.
  expect(service.isDragParent({ pageX: 0, pageY: 10, width: 100, height: 20 })).toBe(true);
  expect(service.isDragParent({ pageX: 0, pageY: 11, width: 100, height: 20 })).toBe(false);
  area[ending]();
  // The drag is already over, so this must not report a second time.
  area.cancel();

  expect(onStart).toHaveBeenCalledOnce();
  expect(onEnd.mock.calls).toEqual([
    [{ source: { droppableId: 'Monday', draggableId: 'ramp' }, target: { droppableId: expected } }],
  ]);
  expect([area.hoveredId, area.source, service.dragCoordinates]).toEqual([null, null, null]);
});
