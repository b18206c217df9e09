/** Links that open the application at a certain screen, as "velantor://calendar". */
export interface LaunchLinks {
  /** The link that started the application, or null. */
  getInitialLink(): string | null;
  /** Told of every link that is opened while the application runs. Returns a function that unsubscribes. */
  addListener(listener: (link: string) => void): () => void;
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
    const report = () => {
      const link = takeLink();
      if (link) listener(link);
    };
    window.addEventListener('hashchange', report);
    return () => window.removeEventListener('hashchange', report);
  },
};
