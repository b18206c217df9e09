import { type DeviceDimensions, readDimensions, type Size } from '@platform/device/dimensions';
import { type Orientation, readOrientation } from '@platform/device/orientation';
import { isTablet } from '@platform/device/startFlags';
import { isTyping } from '@platform/keyboard/keyboard';
import { makeAutoObservable } from 'mobx';

/** Size classes of the window, from the narrowest. */
export type Breakpoint = 'xs' | 'sm' | 'md' | 'lg' | 'xl';

export interface ScreenInfo {
  readonly dimensions: Size;
  readonly isLandscape: boolean;
  readonly isPortrait: boolean;
  readonly isTablet: boolean;
  readonly isMobile: boolean;
  readonly breakpoint: Breakpoint;
  /** Whether the screen may follow the device's rotation. */
  readonly isOrientationAllowedToChange: boolean;
}

const upperBounds: readonly [Breakpoint, number][] = [
  ['xs', 360],
  ['sm', 600],
  ['md', 840],
  ['lg', 1200],
];

/** Below this a screen on its side has no room for the player. */
const MIN_SIDE_TO_ROTATE = 320;

const breakpointOf = (width: number): Breakpoint => upperBounds.find(([, bound]) => width < bound)?.[0] ?? 'xl';

/** What every screen is drawn for: the window, its orientation and the form factor. */
export class UIStore {
  static readonly singleton = true;

  readonly theme: 'dark' | 'light' = 'dark';
  /** True while the workout list scrolls, so that background work can wait. */
  isScrolling = false;
  private dimensions = readDimensions();
  /** The window without the on-screen keyboard, which takes height from it but does not turn it. */
  private fullWindow = this.dimensions.window;
  private orientation = readOrientation();

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get screenInfo(): ScreenInfo {
    const { width, height } = this.dimensions.window;
    const { isLandscape } = this;
    return {
      dimensions: { width, height },
      isLandscape,
      isPortrait: !isLandscape,
      isTablet,
      isMobile: !isTablet,
      breakpoint: breakpointOf(width),
      isOrientationAllowedToChange: Math.min(width, height) >= MIN_SIDE_TO_ROTATE,
    };
  }

  setIsScrolling(isScrolling: boolean): void {
    this.isScrolling = isScrolling;
  }

  updateOrientationInfo(orientation: Orientation): void {
    this.orientation = orientation;
  }

  updateScreenInfo(dimensions: DeviceDimensions): void {
    const { window } = dimensions;
    const isShortened = window.width === this.fullWindow.width && window.height < this.fullWindow.height;
    if (!isShortened || !isTyping()) this.fullWindow = window;
    this.dimensions = dimensions;
  }

  private get isLandscape(): boolean {
    const { width, height } = this.fullWindow;
    return width === height ? this.orientation === 'landscape' : width > height;
  }
}
