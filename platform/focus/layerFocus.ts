/**
 * What had the focus when each layer opened, followed by the elements around it: the opener itself may be gone when the
 * layer closes. A closed layer stays known while something refers to it.
 */
const openers = new WeakMap<Element, readonly Element[]>();

/** The element and those around it, from the inside out. */
function pathOf(element: Element | null): Element[] {
  const path: Element[] = [];
  for (let each = element; each && each !== document.body; each = each.parentElement) path.push(each);
  return path;
}

/** The first element of the current screen. It takes the focus when nothing else on the screen has it. */
let screenStart: Element | null = null;

/** What had the focus until a moment ago, while nothing else has taken it. */
let lost: HTMLElement | null = null;

/** The latest layer that opened behind another one. */
let behind: Element | null = null;

const nearestLayer = (path: readonly Element[]) => path.find((element) => openers.has(element));

const tryFocus = (element: Element | null | undefined): boolean => {
  (element as HTMLElement | null)?.focus({ preventScroll: true });
  return document.activeElement === element;
};

const isNowhere = () => !document.activeElement || document.activeElement === document.body;

/** A question that is asked as the rider leaves a field opens after the field has let go of the focus. */
export const focusedElement = (): unknown => (isNowhere() ? lost : document.activeElement);

const CHECK_PERIOD = 50;
/** A layer without a title by then has none. The Tab key enters it at any time. */
const MAX_TITLE_CHECKS = 60;

/** A screen reader says the layer's name at this moment, so this waits for a title that is still loading. */
function focusLayer(layer: Element, checks = 0): void {
  if (!layer.isConnected || !isFocusLost()) return;
  const titleId = layer.getAttribute('aria-labelledby');
  const isNamed = !titleId || document.getElementById(titleId) !== null;
  if (isNamed || checks === MAX_TITLE_CHECKS) tryFocus(layer);
  else setTimeout(() => focusLayer(layer, checks + 1), CHECK_PERIOD);
}

/** Moves the keyboard and the screen reader into a layer, unless something in it has taken the focus already. */
export function enterLayer(view: unknown, opener: unknown): void {
  const layer = view as Element | null;
  if (!layer) return;
  if (!layer.contains(opener as Element | null)) openers.set(layer, pathOf(opener as Element | null));
  if (layer.contains(document.activeElement)) return;
  // A layer that opens behind another one leaves the focus there.
  if (isUsable(layer)) (document.activeElement as HTMLElement | null)?.blur();
  // The innermost comes first, as it does in front.
  else if (!layer.contains(behind)) behind = layer;
  focusLayer(layer);
}

const isUsable = (element: Element): boolean =>
  element.isConnected &&
  !element.matches(':disabled, [inert] *, [inert]') &&
  element.checkVisibility?.({ visibilityProperty: true }) !== false;

/** True also when the focus is where the rider did not put it: at the start of the screen, or on a hidden screen. */
const isFocusLost = (): boolean => {
  const { activeElement } = document;
  return isNowhere() || activeElement === screenStart || !isUsable(activeElement!);
};

/** Keeps the focus inside a layer whose content has changed, since the focused element may be gone. */
export function keepFocus(view: unknown): void {
  if (view) focusLayer(view as Element);
}

/**
 * Moves the focus to a step that has replaced the one with the focus, and on to its heading, so that the question is
 * read. A step can be out of reach at first, while it waits for a request.
 */
export function enterStep(view: unknown, checks = 0): void {
  const step = view as HTMLElement | null;
  // A question that was answered on the step before leaves the focus on a view around both.
  if (!step?.isConnected || (!document.activeElement?.contains(step) && !isFocusLost())) return;
  const heading = step.querySelector<HTMLElement>('h1, h2, h3, h4, h5, h6');
  for (const place of [heading, step]) {
    if (!place) continue;
    place.tabIndex = -1;
    place.style.outlineStyle = 'none';
  }
  if (tryFocus(heading)) return;
  tryFocus(step);
  if (checks < MAX_TITLE_CHECKS) setTimeout(() => enterStep(step, checks + 1), CHECK_PERIOD);
}

/**
 * Returns the focus to the element that opened the layer. That element may be gone, as when the layer has deleted what
 * it was about, or when a picker's row opened a modal and the picker has closed. Then the nearest view around that
 * element takes the focus, or else the element that opened the layer around it, and so on. The last resort is the start
 * of the screen, or a layer that has opened over it meanwhile.
 */
export function leaveLayer(view: unknown): void {
  if (!isFocusLost() && !(view as Element).contains(document.activeElement)) return;
  const seen = new Set<Element>();
  for (let layer = nearestLayer(pathOf(view as Element)); layer && !seen.has(layer);) {
    seen.add(layer);
    const path = openers.get(layer)!;
    if (path.some(tryFocus)) return;
    layer = nearestLayer(path);
  }
  if (!tryFocus(screenStart) && behind) focusLayer(behind);
}

/** Moves the focus to where it was when the rider left this screen, or to the start of a new one. */
export function enterScreen(start: unknown, left: unknown): void {
  screenStart = start as Element | null;
  if (isFocusLost() && !tryFocus(left as Element | null)) tryFocus(screenStart);
}

/** A disabled control is waited for: briefly, or longer while it says that it is busy. */
const MAX_CHECKS = 10;
const MAX_BUSY_CHECKS = 400;

/**
 * The browser drops the focus when the focused element is disabled, hidden or removed. This brings it back: to the
 * element, as soon as that can be used again, or else to the nearest view around it that takes the focus. It does
 * nothing when the rider has put the focus down. Returns a function that ends this.
 */
export function returnLostFocus(): () => void {
  let timer: ReturnType<typeof setInterval> | undefined;
  const stop = () => {
    clearInterval(timer);
    lost = null;
  };
  const follow = ({ target, relatedTarget }: FocusEvent) => {
    stop();
    const element = target as HTMLElement;
    lost = element;
    if (relatedTarget) return;
    const path = pathOf(element);
    let checks = 0;
    timer = setInterval(() => {
      checks += 1;
      const wasPutDown = checks === 1 && isUsable(element);
      if (!isNowhere() || wasPutDown) return stop();
      const limit = element.ariaBusy === 'true' ? MAX_BUSY_CHECKS : MAX_CHECKS;
      if (element.isConnected && !isUsable(element) && checks < limit) return;
      stop();
      if (!path.some(tryFocus)) tryFocus(screenStart);
    }, CHECK_PERIOD);
  };
  // The field's own listener may open a question, so this one comes first.
  document.addEventListener('focusout', follow, { capture: true });
  return () => {
    stop();
    document.removeEventListener('focusout', follow, { capture: true });
  };
}
