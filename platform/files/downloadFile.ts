/**
 * The browser reads the content after the click has returned, so the address stays valid for this many milliseconds.
 */
const KEEP_ADDRESS = 60_000;

/** Hands a file to the browser, which saves it among the rider's downloads. */
export function downloadFile(name: string, type: string, content: Uint8Array): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(new Blob([new Uint8Array(content)], { type }));
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), KEEP_ADDRESS);
}
