export interface BackPressSubscription {
  remove(): void;
}

/** Answers whether it took the press. */
export type BackPressListener = () => boolean;

/** The back button of the device: newest listener first, until one takes the press. */
export class BackPress {
  private listeners: BackPressListener[] = [];

  addListener(listener: BackPressListener): BackPressSubscription {
    // Its own identity, so that one function can listen twice.
    const registered = () => listener();
    this.listeners = [...this.listeners, registered];
    return {
      remove: () => {
        this.listeners = this.listeners.filter((other) => other !== registered);
      },
    };
  }

  /** Answers whether any listener took the press. */
  press(): boolean {
    return [...this.listeners].reverse().some((listener) => listener());
  }
}

export const backPress = new BackPress();
