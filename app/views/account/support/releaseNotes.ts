export interface Release {
  readonly version: string;
  /** As "YYYY-MM-DD". */
  readonly date: string;
  /** One sentence for each change. The notes are not translated. */
  readonly notes: readonly string[];
}

/** Newest first. */
const releases: readonly Release[] = [
  {
    version: '1.0.0.0',
    date: '2026-12-26',
    notes: [
      'This is the first release of Velantor.',
      'Ride structured workouts with a Bluetooth, ANT+ or network trainer, and resume a ride that was interrupted.',
      'Find a workout in the library, with its difficulty rated against your own levels.',
      'Build a training plan around your races with Blueprint, or put a ready-made one on your calendar.',
      'Your plan adapts to your rides and missed workouts, after showing you each change, and makes room for time off.',
      'Get a workout suggested for today, in the time that you have.',
      'Plan workouts, races and time off on the calendar.',
      'Measure your FTP with a ramp test, or let Kestrel Detection find it in your recent rides.',
      'Train without a connection: your rides are sent when you are back online.',
    ],
  },
];

/** One build serves both platforms, so they share their releases. */
export const releaseNotes = { android: releases, iOS: releases };
