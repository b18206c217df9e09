export interface Size {
  readonly width: number;
  readonly height: number;
}

export interface DeviceDimensions {
  readonly screen: Size;
  readonly window: Size;
}

/**
 * The window is the layout viewport: unlike the visual one that the toolkit reports, it keeps its size
 * while the on-screen keyboard is up, so typing never turns a portrait layout into a landscape one.
 */
export function readDimensions(): DeviceDimensions {
  if (typeof window === 'undefined') return { screen: { width: 0, height: 0 }, window: { width: 0, height: 0 } };
  return {
    screen: { width: window.screen.width, height: window.screen.height },
    window: { width: window.innerWidth, height: window.innerHeight },
  };
}

/** Reports every change of the window's size until the returned function is called. */
export function onDimensionsChange(listener: (dimensions: DeviceDimensions) => void): () => void {
  const report = () => listener(readDimensions());
  window.addEventListener('resize', report);
  return () => window.removeEventListener('resize', report);
}
