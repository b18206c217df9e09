/*
 * Derives the look of the status bar from the theme, the current route and the orientation, with
 * optional overrides for its colours. Everything is computed from observables, so a screen that
 * reads a value follows each change. The bar style depends on the final background, so an override
 * of the background also changes the style.
 */
import { inject } from '@app/core/container/inject';
import { UIStore } from '@app/components/screen-info/UIStore';
import { colors } from '@app/components/theme/colors';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { makeAutoObservable } from 'mobx';

/** Relative luminance, as the contrast guidelines define it, of a colour written "#rrggbb". */
export function relativeLuminance(color: string): number {
  // The starts skip the "#": "#808080" gives 128 / 255, about 0.502, for each channel.
  const channels = [1, 3, 5].map((start) => Number.parseInt(color.slice(start, start + 2), 16) / 255);
  // Undoes the gamma curve of sRGB: 0.502 becomes about 0.216.
  const [red, green, blue] = channels.map((c) => (c <= 0.04045 ? c / 12.92 : ((c + 0.055) / 1.055) ** 2.4)) as [number, number, number];
  // The weights add up to 1, so black gives 0, white gives 1 and "#808080" about 0.216.
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

/** The status bar's colour, style and visibility, and the colour of titles in headers. */
export class StatusBarService {
  backgroundColorOverride: string | undefined = undefined;
  titleColorOverride: string | undefined = undefined;

  constructor(
    private readonly uiStore = inject(UIStore),
    private readonly navigation: Pick<NavigationService, 'currentRoute'> = inject(NavigationService),
  ) {
    // The two services are not state of this class, so the fields stay plain; what is observable
    // inside them is still tracked.
    makeAutoObservable<this, 'uiStore' | 'navigation'>(this, { uiStore: false, navigation: false });
  }

  get backgroundColor(): string {
    return this.backgroundColorOverride ?? (this.isDark ? colors.black : colors.white);
  }

  get titleColor(): string {
    return this.titleColorOverride ?? (this.isDark ? colors.grey12 : colors.grey4);
  }

  get barStyle(): 'light-content' | 'dark-content' {
    // A middle grey such as "#808080", at 0.216, still counts as dark and gets light content.
    return relativeLuminance(this.backgroundColor) < 0.5 ? 'light-content' : 'dark-content';
  }

  get isHidden(): boolean {
    return this.navigation.currentRoute === ROUTES.WORKOUT_PLAYER && this.uiStore.screenInfo.isLandscape;
  }

  overrideBackgroundColor(color: string): void {
    this.backgroundColorOverride = color;
  }

  clearBackgroundColorOverride(): void {
    this.backgroundColorOverride = undefined;
  }

  private get isDark(): boolean {
    return this.uiStore.theme === 'dark';
  }
}
