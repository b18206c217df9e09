export interface BackPressSubscription {
  remove(): void;
}

/** Answers whether it took the press. */
export type BackPressListener = () => boolean;

/** From the bottom up. */
const TIERS = ['fallback', 'section', 'top'] as const;
type Tier = (typeof TIERS)[number];

/** The back button of the device: from the top tier down, and newest listener first, until one takes the press. */
export class BackPress {
  private listeners: { readonly listener: BackPressListener; readonly tier: Tier }[] = [];

  addListener(listener: BackPressListener, tier: Tier = 'top'): BackPressSubscription {
    // Its own identity, so that one function can listen twice.
    const registered = { listener, tier };
    this.listeners = [...this.listeners, registered].sort((a, b) => TIERS.indexOf(a.tier) - TIERS.indexOf(b.tier));
    return {
      remove: () => {
        this.listeners = this.listeners.filter((other) => other !== registered);
      },
    };
  }

  /** Answers whether any listener took the press. */
  press(): boolean {
    return [...this.listeners].reverse().some(({ listener }) => listener());
  }
}

export const backPress = new BackPress();
