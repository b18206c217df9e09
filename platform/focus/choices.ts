const choicesOf = (list: unknown) => [...(list as HTMLElement).querySelectorAll<HTMLElement>('[role="radio"]')];

const steps: Record<string, (position: number, last: number) => number> = {
  ArrowDown: (position, last) => Math.min(position + 1, last),
  ArrowUp: (position) => Math.max(position - 1, 0),
  Home: () => 0,
  End: (_position, last) => last,
};

/** Goes to the chosen one, else to the first, without scrolling anything. */
export function focusChoice(list: unknown): void {
  const choices = choicesOf(list);
  const chosen = choices.find((choice) => choice.ariaChecked === 'true') ?? choices[0];
  chosen?.focus({ preventScroll: true });
}

/** Moves between the choices of a list with the arrow keys, Home and End. */
export function moveBetweenChoices(event: unknown): void {
  const { key, currentTarget } = event as { key: string; currentTarget: Element };
  const step = steps[key];
  if (!step) return;
  (event as Event).preventDefault();
  const choices = choicesOf(currentTarget);
  const position = choices.indexOf(document.activeElement as HTMLElement);
  choices[step(position, choices.length - 1)]?.focus();
}
