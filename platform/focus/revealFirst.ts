const CONTROLS = 'input, textarea, button, [tabindex="0"]';

/** Scrolls to whichever of the views comes first on the page, and puts the focus on its control. */
export function revealFirst(views: readonly unknown[]): void {
  const shown = (views as (Element | null)[]).filter((view): view is Element => view?.isConnected === true);
  const [first] = shown.sort((a, b) => (a.compareDocumentPosition(b) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1));
  if (!first) return;
  first.scrollIntoView({ block: 'center' });
  first.querySelector<HTMLElement>(CONTROLS)?.focus({ preventScroll: true });
}
