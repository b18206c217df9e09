export interface StatusBarLook {
  readonly color: string;
  readonly style: 'light-content' | 'dark-content';
  readonly isHidden: boolean;
}

/** Browsers colour their bar by the page's theme colour; they choose the style from it, and hide it only in full screen. */
export function setStatusBar({ color }: StatusBarLook): void {
  document.querySelector('meta[name="theme-color"]')?.setAttribute('content', color);
}
