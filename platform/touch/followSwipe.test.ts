// @vitest-environment document
import { expect, it, vi } from 'vitest';
import { followSwipe } from './followSwipe';

/**
 * `time` is in milliseconds. It becomes the event's `timeStamp`, so a test sets the speed of the
 * finger without waiting.
 */
type Step = readonly [x: number, y: number, time: number];

/**
 * Plays the first step as a touchstart and the others as touchmoves, then sends `last` at the
 * place and time of the final step. The result keeps the order of the calls: a number for a move,
 * a pair of travel and speed for a release, and a word for a cancel.
 */
function swipe(steps: readonly Step[], last = 'touchend') {
  const view = document.createElement('div');
  const heard: unknown[] = [];
  const stop = followSwipe(view, {
    isStart: (x) => x <= 30,
    onMove: (travel) => heard.push(travel),
    onRelease: (travel, velocity) => heard.push([travel, Math.round(velocity)]),
    onCancel: () => heard.push('cancelled'),
  });
  // A plain Event lacks touch lists, and its own `timeStamp` is read-only, so all three are
  // defined on the object itself.
  const send = (type: string, [clientX, clientY, timeStamp]: Step) => {
    const event = new Event(type, { cancelable: true });
    const touch = { clientX, clientY };
    Object.defineProperties(event, {
      timeStamp: { value: timeStamp },
      touches: { value: [touch] },
      changedTouches: { value: [touch] },
    });
    view.dispatchEvent(event);
  };
  // With the left edge at 0, `clientX` is also the distance that `isStart` receives.
  vi.spyOn(view, 'getBoundingClientRect').mockReturnValue({ left: 0 } as DOMRect);
  steps.forEach((step, index) => send(index === 0 ? 'touchstart' : 'touchmove', step));
  send(last, steps.at(-1)!);
  stop();
  return heard;
}

// In the quick swipe, the sample at 0 ms is no longer under 100 ms old at the release, so the
// speed counts from the one at 50 ms: (110 - 60) / 50 * 1000 = 1000. In the third case 5 across is
// less than 40 down. That drops the finger for good, so the later move to 200 reports nothing.
it.each<[what: string, steps: Step[], heard: unknown[]]>([
  [
    'follows a quick swipe',
    [
      [10, 0, 0],
      [60, 5, 50],
      [110, 5, 100],
    ],
    [50, 100, [100, 1000]],
  ],
  [
    'leaves out a finger that starts too far in',
    [
      [31, 0, 0],
      [200, 0, 50],
    ],
    [],
  ],
  [
    'leaves a finger that goes down to the list',
    [
      [10, 0, 0],
      [15, 40, 50],
      [200, 60, 100],
    ],
    [],
  ],
  [
    'leaves a finger that goes left',
    [
      [30, 0, 0],
      [5, 0, 50],
    ],
    [],
  ],
])('%s', (_what, steps, heard) => expect(swipe(steps)).toEqual(heard));

// At 400 ms the samples from 0 and 100 ms are too old. The one left has the time of the release
// itself, which gives speed 0, while the travel is still 160 - 10 = 150.
it('measures no speed in a finger that has come to rest', () => {
  expect(
    swipe([
      [10, 0, 0],
      [160, 0, 100],
      [160, 0, 400],
    ]).at(-1),
  ).toEqual([150, 0]);
});

it.each([
  ['the browser', 'touchcancel'],
  ['a second finger', 'touchstart'],
])('reports a swipe that %s cancels', (_what, last) => {
  // A touchcancel is reported by the handler that ends a touch, a second touchstart by the one
  // that begins it. Neither may also report a release.
  expect(
    swipe(
      [
        [10, 0, 0],
        [60, 0, 50],
      ],
      last,
    ),
  ).toEqual([50, 'cancelled']);
});
