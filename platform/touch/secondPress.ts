/** A press that comes so soon after something has appeared was meant for what was there before. */
const REACTION = 500;
/** Both taps of a double tap lie within this many points of each other. */
const REACH = 80;
/** A change that comes later than this after a press was not caused by the press. */
const ANSWER = 1000;

interface Press {
  readonly time: number;
  /** Null for a pointer. */
  readonly key: string | null;
  readonly x: number;
  readonly y: number;
  readonly isMouse: boolean;
}

const BACK = 'BrowserBack';

let last: Press | undefined;
let changedAt = -Infinity;
/** The press that led to the latest change, if one did. */
let cause: Press | undefined;

/** Follows what the rider presses, anywhere on the page. Returns a function that stops following. */
export function followPresses(): () => void {
  const stop = new AbortController();
  const options = { capture: true, signal: stop.signal };
  for (const type of ['pointerdown', 'pointerup', 'click'] as const) addEventListener(type, takePointer, options);
  addEventListener('keydown', takeKey, options);
  return () => {
    stop.abort();
    last = cause = undefined;
    changedAt = -Infinity;
  };
}

/**
 * Call this when the screen shows something new. The second half of a double tap, or a key that is held or pressed
 * twice, then has no effect on it. If no press caused the change, every tap is ignored for a moment, because the rider
 * meant what was there before.
 */
export function ignoreSecondPress(): void {
  changedAt = performance.now();
  cause = last && changedAt - last.time < ANSWER ? last : undefined;
  if (!cause?.isMouse) return;
  // The cover stops only a mouse, and the tests, which wait until it is gone. A finger may scroll or swipe from there.
  const cover = document.createElement('div');
  const [left, top] = [`${cause.x - REACH}px`, `${cause.y - REACH}px`];
  const side = `${2 * REACH}px`;
  Object.assign(cover.style, { position: 'fixed', zIndex: '2147483647', left, top, width: side, height: side });
  document.body.append(cover);
  setTimeout(() => cover.remove(), REACTION);
}

/** Call this when the rider presses the browser's Back. What Back uncovers can then be tapped at once. */
export function noteBackPress(): void {
  last = { time: performance.now(), key: BACK, x: 0, y: 0, isMouse: false };
}

/**
 * True until the rider presses something after that time. Until then, whatever happens is the effect of an earlier
 * press.
 */
export function isStillPressedBefore(time: number): boolean {
  return last !== undefined && last.time <= time;
}

/** True from a press on the keyboard until the next touch or click. */
export function isKeyboardInUse(): boolean {
  return Boolean(last?.key) && last?.key !== BACK;
}

function takePointer(event: PointerEvent): void {
  const { type, pointerType, clientX: x, clientY: y, timeStamp } = event;
  // A screen reader clicks without a pointer.
  const isFinger = pointerType === 'touch' || pointerType === 'pen';
  if (isFinger && type !== 'pointerup' && isTooSoon(timeStamp) && isMeantForBefore(x, y)) drop(event);
  else if (type !== 'click') last = { time: performance.now(), key: null, x, y, isMouse: pointerType === 'mouse' };
}

/** Takes the time of the press itself: a busy device may learn of it much later. */
const isTooSoon = (pressedAt: number) => pressedAt - changedAt < REACTION;

function isMeantForBefore(x: number, y: number): boolean {
  return !cause || (cause.key === null && Math.abs(x - cause.x) < REACH && Math.abs(y - cause.y) < REACH);
}

function takeKey(event: KeyboardEvent): void {
  const { key, repeat, timeStamp } = event;
  const isPress = key === 'Enter' || key === ' ';
  if (isPress && last?.key === key && last.time < changedAt && (repeat || isTooSoon(timeStamp))) drop(event);
  else if (!repeat) last = { time: performance.now(), key, x: 0, y: 0, isMouse: false };
}

function drop(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}
