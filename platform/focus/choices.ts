/** Finds the list's enabled options, in document order. */
const choicesOf = (list: unknown) => [
  ...(list as HTMLElement).querySelectorAll<HTMLElement>('[role="radio"]:not([aria-disabled="true"])'),
];

/** Focuses the selected option, or else the first one in the tab order, without scrolling. */
export function focusChoice(list: unknown): void {
  const choices = choicesOf(list);
  const entry =
    choices.find((choice) => choice.ariaChecked === 'true') ?? choices.find((choice) => choice.tabIndex === 0);
  (entry ?? choices[0])?.focus({ preventScroll: true });
}

/**
 * Moves between choices with the arrow keys, Home and End. With several columns, up and down stay in the same column.
 */
export function moveBetweenChoices(event: unknown, columns = 1): void {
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
  const target = targets[key];
  if (target === undefined) return;
  (event as Event).preventDefault();
  choices[target]?.focus();
}
