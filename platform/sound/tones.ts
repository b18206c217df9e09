export interface Note {
  /** Seconds from the start of the sound. */
  readonly at: number;
  readonly seconds: number;
  readonly hertz: number;
}

/** Plays short sequences of notes, mixed with whatever else the device is playing. */
export interface TonePlayer {
  /** The volume runs from 0 to 1. */
  play(notes: readonly Note[], volume: number): void;
  /** Holds every sound where it is, until `resume`. */
  pause(): void;
  resume(): void;
  release(): void;
}

/** Leaves room for three notes at once without clipping. */
const PEAK = 0.3;
const ATTACK_SECONDS = 0.008;
const SILENT = 0.0001;

const complain = (failure: unknown) => console.warn('sound effect failed', failure);

/** Synthesises the notes, so there is no file that could fail to load. */
export class BrowserTonePlayer implements TonePlayer {
  private context: AudioContext | null = null;

  play(notes: readonly Note[], volume: number): void {
    if (volume === 0) return;
    const context = (this.context ??= new AudioContext());
    this.resume();
    for (const { at, seconds, hertz } of notes) {
      const start = context.currentTime + at;
      const oscillator = new OscillatorNode(context, { type: 'triangle', frequency: hertz });
      const envelope = new GainNode(context, { gain: 0 });
      envelope.gain
        .setValueAtTime(0, start)
        .linearRampToValueAtTime(PEAK * volume, start + ATTACK_SECONDS)
        .setValueAtTime(PEAK * volume, start + seconds / 3)
        .exponentialRampToValueAtTime(SILENT, start + seconds);
      oscillator.connect(envelope).connect(context.destination);
      oscillator.start(start);
      oscillator.stop(start + seconds);
    }
  }

  pause(): void {
    this.context?.suspend().catch(complain);
  }

  resume(): void {
    this.context?.resume().catch(complain);
  }

  release(): void {
    this.context?.close().catch(complain);
    this.context = null;
  }
}
