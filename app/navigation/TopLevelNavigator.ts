export interface NavigationState {
  readonly index: number;
  readonly routes: readonly { readonly name: string; readonly params?: object }[];
}

/** What the navigation service needs of the stack of screens. */
export interface TopLevelNavigator {
  push(route: string, params?: object): void;
  /** Goes back to the route when it is in the stack already, else puts it on top. */
  navigate(route: string, params?: object): void;
  reset(state: NavigationState): void;
  getRootState(): NavigationState | undefined;
  canGoBack(): boolean;
  goBack(): void;
  addStateListener(listener: (state: NavigationState | undefined) => void): () => void;
}

/** What it needs of the main menu's drawer. */
export interface DrawerRef {
  openDrawer(): void;
  closeDrawer(): void;
}
