import { browserAppState } from '../app-state/browserAppState';

const HERTZ = 20;
/** Just above the level that the browser counts as silence. */
const AMPLITUDE = 0.002;
/** The browser takes a sound of up to five seconds for an effect, which keeps no page awake. */
const SECONDS = 10;
const SAMPLES_PER_SECOND = 8000;
/** In milliseconds. */
const RETRY_AFTER = 5000;

/** One channel of 16 bits, as a WAV file. It holds whole waves, so that it repeats without a click. */
function makeTone(): Blob {
  const wave = (_: unknown, position: number) =>
    0x7fff * AMPLITUDE * Math.sin((2 * Math.PI * HERTZ * position) / SAMPLES_PER_SECOND);
  const samples = Int16Array.from({ length: SECONDS * SAMPLES_PER_SECOND }, wave);
  const shorts = (...values: number[]) => new Uint16Array(values);
  const longs = (...values: number[]) => new Uint32Array(values);
  const format = [longs(16), shorts(1, 1), longs(SAMPLES_PER_SECOND, 2 * SAMPLES_PER_SECOND), shorts(2, 16)];
  const { byteLength } = samples;
  const parts = ['RIFF', longs(36 + byteLength), 'WAVEfmt ', ...format, 'data', longs(byteLength), samples];
  return new Blob(parts, { type: 'audio/wav' });
}

/**
 * Chromium on Android freezes a hidden page and its workers after a minute, unless the page is playing a sound. This
 * plays one that is too deep and too quiet to hear, until the returned function is called. Android lets only a media
 * element sound in the background, not Web Audio.
 */
export function stayAwakeWhileHidden(): () => void {
  const tone = new Audio(URL.createObjectURL(makeTone()));
  tone.loop = true;
  let retry: ReturnType<typeof setTimeout> | undefined;

  const follow = () => {
    clearTimeout(retry);
    if (browserAppState.current === 'active') tone.pause();
    else tone.play().catch(tryLater);
  };
  /** A call ends the tone, and refuses it for as long as it lasts. */
  const tryLater = () => {
    clearTimeout(retry);
    if (tone.src && browserAppState.current !== 'active') retry = setTimeout(follow, RETRY_AFTER);
  };

  tone.addEventListener('pause', tryLater);
  const stopFollowing = browserAppState.onChange(follow);
  follow();
  return () => {
    stopFollowing();
    clearTimeout(retry);
    tone.removeEventListener('pause', tryLater);
    tone.pause();
    URL.revokeObjectURL(tone.src);
    tone.removeAttribute('src');
  };
}
