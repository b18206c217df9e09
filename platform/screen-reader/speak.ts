/** Screen readers drop a text that is removed before they have reached it. */
const KEEP_MS = 30_000;

let region: HTMLElement | null = null;

/** A screen reader ignores a region that appears together with its first text. */
const NOTICE_MS = 150;

/** Makes the region in which texts are spoken. Without this call, the first text is a little late. */
export function prepareToSpeak(): void {
  if (region) return;
  region = document.createElement('div');
  region.role = 'log';
  region.ariaLive = 'polite';
  region.style.cssText = 'position:fixed;top:0;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';
  document.body.append(region);
}

/** Hands a text to the screen reader, which speaks it after whatever it is saying. */
export function speak(text: string): void {
  if (!region) {
    prepareToSpeak();
    setTimeout(() => speak(text), NOTICE_MS);
    return;
  }
  const line = document.createElement('p');
  line.textContent = text;
  region.append(line);
  setTimeout(() => line.remove(), KEEP_MS);
}
