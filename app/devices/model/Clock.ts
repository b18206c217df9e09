/** The source of the time stamps on readings and calibration results. */
export abstract class Clock {
  /** Milliseconds since the Unix epoch. */
  abstract now(): number;
}

export class DateClock extends Clock {
  static readonly singleton = true;

  now(): number {
    return Date.now();
  }
}
