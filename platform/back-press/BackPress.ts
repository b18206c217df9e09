export interface BackPressSubscription {
  remove(): void;
}

/** Returns whether it has handled the press. */
export type BackPressListener = () => boolean;

/** From the lowest to the highest. */
const TIERS = ['fallback', 'section', 'top'] as const;
type Tier = (typeof TIERS)[number];

/** Dispatches a press of the back button: from the top tier down and newest listener first, until one consumes it. */
export class BackPress {
  /** Called whenever a listener has come or gone. */
  onListenersChanged: (() => void) | null = null;

  private listeners: { readonly listener: BackPressListener; readonly tier: Tier }[] = [];

  get hasListeners(): boolean {
    return this.listeners.length > 0;
  }

  addListener(listener: BackPressListener, tier: Tier = 'top'): BackPressSubscription {
    // Each registration is an object of its own, so that one function can be registered twice.
    const registered = { listener, tier };
    this.listeners = [...this.listeners, registered].sort((a, b) => TIERS.indexOf(a.tier) - TIERS.indexOf(b.tier));
    this.onListenersChanged?.();
    return {
      remove: () => {
        this.listeners = this.listeners.filter((other) => other !== registered);
        this.onListenersChanged?.();
      },
    };
  }

  /** Returns whether any listener has handled the press. */
  press(): boolean {
    return [...this.listeners].reverse().some(({ listener }) => listener());
  }
}

export const backPress = new BackPress();
