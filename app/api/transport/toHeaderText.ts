/** Headers carry Latin-1 only. Signs outside it, as in the name that somebody gave a device, become question marks. */
export function toHeaderText(text: string): string {
  return text.normalize('NFC').replace(/[^\x20-\x7e\xa0-\xff]/gu, '?');
}
