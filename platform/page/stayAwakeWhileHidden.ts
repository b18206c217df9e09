import { browserAppState } from '../app-state/browserAppState';

const HERTZ = 20;
/** Just above the level that the browser counts as silence. */
const AMPLITUDE = 0.002;

/**
 * Chromium on Android freezes a hidden page and its workers after a minute, unless the page is playing a sound. This
 * plays one that is too deep and too quiet to hear, until the returned function is called.
 */
export function stayAwakeWhileHidden(): () => void {
  let context: AudioContext | null = null;
  const stop = () => {
    context?.close().catch(() => {});
    context = null;
  };
  const follow = () => {
    stop();
    if (browserAppState.current === 'active') return;
    context = new AudioContext();
    const tone = new OscillatorNode(context, { frequency: HERTZ });
    tone.connect(new GainNode(context, { gain: AMPLITUDE })).connect(context.destination);
    tone.start();
  };
  follow();
  const stopFollowing = browserAppState.onChange(follow);
  return () => {
    stopFollowing();
    stop();
  };
}
