/*
 * Derives how the status bar and header titles look from the theme, the current route, the
 * screen's orientation and two optional overrides. An override wins over the theme until it is
 * undefined again. The getters are computed values, so observers of them follow changes in the
 * stores they read.
 */
import { inject } from '@app/core/container/inject';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { makeAutoObservable } from 'mobx';
import { UIStore } from '../screen-info/UIStore';
import { colors, relativeLuminance } from '../theme/colors';

/** The status bar's colour, style and visibility, and the colour of titles in headers. */
export class StatusBarService {
  static readonly singleton = true;

  backgroundColorOverride: string | undefined = undefined;
  titleColorOverride: string | undefined = undefined;

  constructor(
    private readonly uiStore = inject(UIStore),
    private readonly navigation: Pick<NavigationService, 'currentRoute'> = inject(NavigationService),
  ) {
    // Runs after the parameter properties are assigned, so the injected stores become observable
    // references too; `deep: false` leaves what they point to unconverted.
    makeAutoObservable(this, {}, { deep: false });
  }

  get backgroundColor(): string {
    return this.backgroundColorOverride ?? (this.isDark ? colors.black : colors.white);
  }

  /**
   * Follows the theme or its own override, so overriding the background leaves the title's colour
   * alone.
   */
  get titleColor(): string {
    return this.titleColorOverride ?? (this.isDark ? colors.grey12 : colors.grey4);
  }

  /**
   * Judged by the background in effect, override included: black has luminance 0 and gets light
   * content, white has 1 and gets dark content, whatever the theme.
   */
  get barStyle(): 'light-content' | 'dark-content' {
    return relativeLuminance(this.backgroundColor) < 0.5 ? 'light-content' : 'dark-content';
  }

  get isHidden(): boolean {
    return this.navigation.currentRoute === ROUTES.WORKOUT_PLAYER && this.uiStore.screenInfo.isLandscape;
  }

  /**
   * There is one slot and no stack: a second call replaces the first, and one clear returns to the
   * theme's colour.
   */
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
