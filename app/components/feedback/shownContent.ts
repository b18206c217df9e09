import { delay } from '@app/core/tools/timing';
import { afterPaint } from '@platform/scheduling/afterPaint';
import { observable, runInAction, when } from 'mobx';

/** In milliseconds. No screen that goes on loading holds up the rest for longer. */
const PATIENCE = 5000;

const indicators = observable.box(0);

/** Counts an indicator while it is shown: until the returned function is called. */
export function noteLoading(): () => void {
  const count = (change: number) => runInAction(() => indicators.set(indicators.get() + change));
  count(1);
  return () => count(-1);
}

/** For what the rider does not wait for: resolves when the screen shows its content, and nothing is loading any more. */
export function whenContentIsShown(): Promise<void> {
  return Promise.race([untilNothingLoads(), delay(PATIENCE)]);
}

async function untilNothingLoads(): Promise<void> {
  const isDone = () => indicators.get() === 0;
  do {
    await when(isDone);
    // One indicator may follow on another.
    await afterPaint();
  } while (!isDone());
}
