/** Links that open the application at a certain screen, as "velantor://calendar". */
export interface LaunchLinks {
  /** The link that started the application, or null. */
  getInitialLink(): string | null;
  /** Calls the one listener with every link that is opened while the application runs. */
  addListener(listener: (link: string) => void): void;
}

declare global {
  interface Window {
    readonly launchQueue?: {
      setConsumer(consumer: (launch: { readonly targetURL?: string | null }) => void): void;
    };
  }
}

/** A page cannot own a scheme: the link travels in its address, as "…/#velantor://calendar". */
function takeLink(): string | null {
  const link = location.hash.slice(1);
  if (!link) return null;
  // The link is removed from the address, so that a reload does not open it again but following it again does.
  history.replaceState(history.state, '', location.pathname + location.search);
  return link;
}

export const browserLaunchLinks: LaunchLinks = {
  getInitialLink: takeLink,
  addListener(listener) {
    window.addEventListener('hashchange', () => {
      const link = takeLink();
      if (link) listener(link);
    });
    // An installed application that already runs is only brought forward, because loading the address would end a ride.
    window.launchQueue?.setConsumer(({ targetURL }) => {
      const link = targetURL && new URL(targetURL).hash.slice(1);
      if (link) listener(link);
    });
  },
};
