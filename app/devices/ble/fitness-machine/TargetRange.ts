import { clamp } from '@app/core/tools/numbers';
import type { RangeValue } from '../gatt/fitnessMachine';

/** How far a refused target is moved: by a fifth, and by this much at least. */
const SHORTEST_STEP = 10;
const step = (value: number) => Math.max(SHORTEST_STEP, Math.floor(value / 5));

/** The targets of one kind that a machine takes, as far as its answers tell. Many name no range, or a wrong one. */
export class TargetRange {
  hasTaken = false;
  private lowest: number;
  private highest: number;
  /** The refused targets that lie nearest to those. */
  private tooLow = -Infinity;
  private tooHigh = Infinity;

  /** Every machine should take the usual value. */
  constructor(usual: number) {
    this.lowest = this.highest = usual;
  }

  onTaken(value: number): void {
    this.hasTaken = true;
    this.lowest = Math.min(this.lowest, value);
    this.highest = Math.max(this.highest, value);
    // What was refused between them had another reason: some machines refuse every target while they stand.
    if (this.tooLow >= this.lowest) this.tooLow = -Infinity;
    if (this.tooHigh <= this.highest) this.tooHigh = Infinity;
  }

  /** What to try instead. It is the refused value itself if that should have been taken. */
  onRefused(value: number, named: RangeValue | null): number {
    const { minimum = 0, maximum = 0 } = named ?? {};
    const nearest = maximum > minimum ? clamp(value, Math.max(0, minimum), maximum) : value;
    if (nearest !== value) return nearest;
    if (value < this.lowest) {
      this.tooLow = Math.max(this.tooLow, value);
      return Math.min(this.lowest, this.tooLow + step(this.tooLow));
    }
    if (value > this.highest) {
      this.tooHigh = Math.min(this.tooHigh, value);
      return Math.max(this.highest, this.tooHigh - step(this.tooHigh));
    }
    // It was not for their size that this one and those before it were refused.
    this.tooLow = -Infinity;
    this.tooHigh = Infinity;
    return value;
  }
}
