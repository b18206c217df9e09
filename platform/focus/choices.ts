/** Finds the list's enabled options or commands, in document order. */
const choicesOf = (list: unknown) => [
  ...(list as HTMLElement).querySelectorAll<HTMLElement>(
    ':is([role="radio"], [role="menuitem"]):not([aria-disabled="true"])',
  ),
];

/** Focuses the selected option, or else the first one in the tab order, without scrolling. */
export function focusChoice(list: unknown): void {
  const choices = choicesOf(list);
  const entry =
    choices.find((choice) => choice.ariaChecked === 'true') ?? choices.find((choice) => choice.tabIndex === 0);
  (entry ?? choices[0])?.focus({ preventScroll: true });
}

/** In milliseconds. A key pressed later begins a new name. */
const TYPING_PAUSE = 1000;
let typed = { text: '', at: -Infinity };

/** Finds the choice whose name begins with what is being typed, or else contains it. */
function typedChoice({ key, timeStamp, ctrlKey, metaKey, altKey }: KeyboardEvent, choices: readonly HTMLElement[]) {
  const begun = timeStamp - typed.at < TYPING_PAUSE ? typed.text : '';
  // Space begins no name: it presses the choice.
  if (key.length !== 1 || ctrlKey || metaKey || altKey || (key === ' ' && !begun)) return undefined;
  const text = begun + key.toLowerCase();
  const named = choices.map((choice) => [choice, choice.textContent.trim().toLowerCase()] as const);
  const match = named.find(([, name]) => name.startsWith(text)) ?? named.find(([, name]) => name.includes(text));
  if (match) typed = { text, at: timeStamp };
  return match?.[0];
}

/**
 * Moves between choices with the arrow keys, Home and End, and to the one whose name is typed. With several columns, up
 * and down stay in the same column. With `isChoosing`, each move also presses the choice that it reaches.
 */
export function moveBetweenChoices(event: unknown, columns = 1, isChoosing = false): void {
  const { key, currentTarget } = event as { key: string; currentTarget: Element };
  const choices = choicesOf(currentTarget);
  const position = choices.indexOf(document.activeElement as HTMLElement);
  const targets: Record<string, number> = {
    ArrowDown: position + columns,
    ArrowUp: position - columns,
    ArrowRight: position + 1,
    ArrowLeft: position - 1,
    Home: 0,
    End: choices.length - 1,
  };
  const target = key in targets ? choices[targets[key]!] : typedChoice(event as KeyboardEvent, choices);
  if (key in targets || target) (event as Event).preventDefault();
  target?.focus();
  if (isChoosing) target?.click();
}
