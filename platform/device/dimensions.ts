export interface Size {
  readonly width: number;
  readonly height: number;
}

export interface DeviceDimensions {
  readonly screen: Size;
  readonly window: Size;
}

/** Reads the layout viewport. Unlike React Native's `Dimensions`, it does not change when the rider zooms. */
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

/** How many pixels of the display make one point. */
export function pixelRatio(): number {
  return globalThis.devicePixelRatio ?? 1;
}
