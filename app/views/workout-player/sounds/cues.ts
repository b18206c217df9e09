import type { Note } from '@platform/sound/tones';

const [E5, G5, A5, C6, E6] = [659.3, 784, 880, 1046.5, 1318.5];

/** One pip for each of the last three seconds of an interval. */
const pips: readonly Note[] = [0, 1, 2].map((at) => ({ at, seconds: 0.16, hertz: A5 }));
/** Begins as the interval ends. */
const closing = (...pitches: number[]): Note[] =>
  pitches.map((hertz, index) => ({ at: 3 + index * 0.12, seconds: index === pitches.length - 1 ? 0.45 : 0.14, hertz }));

/** The pitch tells a rider who is not looking whether the target rises or falls. */
export const CUES = {
  up: [...pips, ...closing(C6, E6)],
  down: [...pips, ...closing(G5, E5)],
  end: [...pips, ...closing(E5, G5, C6)],
  text: [
    { at: 0, seconds: 0.12, hertz: C6 },
    { at: 0.1, seconds: 0.3, hertz: G5 },
  ],
} satisfies Record<string, readonly Note[]>;
