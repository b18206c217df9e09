/** Returns the element that the application renders into, with the loading placeholder removed. */
export function pageRoot(): HTMLElement {
  const root = document.getElementById('root');
  if (!root) throw new Error('The page has no element for the application');
  root.replaceChildren();
  return root;
}

export function reloadPage(): void {
  location.reload();
}

/** Browsers give private files, encryption and Bluetooth only to pages from HTTPS or from the machine itself. */
export function isSecureContext(): boolean {
  return window.isSecureContext;
}

/** Screen readers choose their voice by the page's language, and the browser its hyphenation and glyph forms. */
export function setPageLanguage(locale: string): void {
  document.documentElement.lang = locale;
}

let applicationName: string | undefined;

/** Names the screen in the browser's tab and history, before the application's own name. */
export function setPageTitle(screen: string | undefined): void {
  applicationName ??= document.title;
  document.title = screen ? `${screen} · ${applicationName}` : applicationName;
}

/** Has the browser ask before the tab is closed or reloaded, until the returned function is called. */
export function askBeforeClosing(): () => void {
  const ask = (event: BeforeUnloadEvent) => event.preventDefault();
  addEventListener('beforeunload', ask);
  return () => removeEventListener('beforeunload', ask);
}

/** Lets a developer reach an object by name in the browser's console. */
export function exposeForDebugging(name: string, handle: object): void {
  Object.assign(globalThis, { [name]: handle });
}
