// @vitest-environment document
import { expect, test, vi } from 'vitest';
import { stayAwakeWhileHidden } from './stayAwakeWhileHidden';

/** A media element that a call can pause, and that cannot sound during the call. */
class ScriptedAudio extends EventTarget {
  static latest: ScriptedAudio;
  isPlaying = false;
  isCalling = false;

  constructor(public src: string) {
    super();
    ScriptedAudio.latest = this;
  }

  async play(): Promise<void> {
    if (this.isCalling) throw new Error('refused');
    // Set before the first await, so the tone counts as playing as soon as the page is turned,
    // without waiting for the promise.
    this.isPlaying = true;
  }

  pause(): void {
    // Like a real element, it reports a pause only if it was playing. The listener then schedules
    // a retry.
    if (this.isPlaying) this.dispatchEvent(new Event('pause'));
    this.isPlaying = false;
  }

  removeAttribute(): void {
    this.src = '';
  }
}

function turnPage(visibilityState: 'visible' | 'hidden'): void {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(visibilityState);
  document.dispatchEvent(new Event('visibilitychange'));
}

test('the tone plays while the page is hidden, and comes back after a call', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('Audio', ScriptedAudio);
  Object.assign(URL, { createObjectURL: () => 'blob:tone', revokeObjectURL: () => {} });
  const letSleep = stayAwakeWhileHidden();
  const tone = ScriptedAudio.latest;
  expect(tone.isPlaying).toBe(false);
  turnPage('hidden');
  expect(tone.isPlaying).toBe(true);

  tone.isCalling = true;
  tone.pause();
  // Retries come every 5 seconds, so several are refused in these 30, and each refusal has to
  // schedule the next.
  await vi.advanceTimersByTimeAsync(30_000);
  expect(tone.isPlaying).toBe(false);
  tone.isCalling = false;
  await vi.advanceTimersByTimeAsync(30_000);
  expect(tone.isPlaying).toBe(true);

  turnPage('visible');
  // Leaves time for a retry that was wrongly left running to show itself.
  await vi.advanceTimersByTimeAsync(30_000);
  expect(tone.isPlaying).toBe(false);
  turnPage('hidden');
  // The page is still hidden here, so only the cleanup can keep the tone from coming back.
  letSleep();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(tone.isPlaying).toBe(false);
});
