/** A press that comes so soon after something has appeared was meant for what was there before. */
const REACTION = 500;
/** Both taps of a double tap lie within this many points of each other. */
const REACH = 80;
/** What appears later than this after a press has come by itself. */
const ANSWER = 1000;

type Press = { readonly time: number } & (
  | { readonly key: string }
  | { readonly key?: undefined; x: number; y: number }
);

let last: Press | undefined;
let changedAt = -Infinity;

/** Follows what the rider presses, anywhere on the page. Returns a function that stops following. */
export function followPresses(): () => void {
  const takePointer = ({ clientX: x, clientY: y }: PointerEvent) => void (last = { time: performance.now(), x, y });
  const takeKey = (event: KeyboardEvent) => {
    const { key, repeat } = event;
    const now = performance.now();
    const isPress = key === 'Enter' || key === ' ';
    if (isPress && last?.key === key && last.time < changedAt && (repeat || now - changedAt < REACTION)) {
      event.preventDefault();
      event.stopImmediatePropagation();
    } else if (!repeat) last = { time: now, key };
  };
  const stop = new AbortController();
  const options = { capture: true, signal: stop.signal };
  addEventListener('pointerdown', takePointer, options);
  addEventListener('pointerup', takePointer, options);
  addEventListener('keydown', takeKey, options);
  return () => {
    stop.abort();
    last = undefined;
  };
}

/**
 * Call this when something else is shown than before: the second half of a double tap, and a key that is held or pressed
 * twice, then reach nothing new. What has come by itself takes no press at all so soon.
 */
export function ignoreSecondPress(): void {
  changedAt = performance.now();
  const press = last && changedAt - last.time < ANSWER ? last : undefined;
  if (press?.key !== undefined) return;
  const inset = press ? `${press.y - REACH}px auto auto ${press.x - REACH}px` : '0';
  const size = press ? `${2 * REACH}px` : 'auto';
  // Whatever looks for a place to press, as a test does, sees that this one is covered, and waits.
  const cover = document.createElement('div');
  Object.assign(cover.style, { position: 'fixed', zIndex: '2147483647', inset, width: size, height: size });
  document.body.append(cover);
  setTimeout(() => cover.remove(), REACTION);
}

/** True until the rider presses something after that time. What happens until then was set off by an earlier press. */
export function isStillPressedBefore(time: number): boolean {
  return last !== undefined && last.time <= time;
}
