const wordsOf = (text: string) =>
  ` ${text
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim()} `;

/** A rider who steers by voice says the words on a control, so they lead any spoken label that lacks them. */
export function spokenName(visible: string, label: string): string {
  return wordsOf(label).includes(wordsOf(visible)) ? label : `${visible}, ${label}`;
}
