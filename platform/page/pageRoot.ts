/** The element that the application is drawn in. What the page showed while it loaded goes. */
export function pageRoot(): HTMLElement {
  const root = document.getElementById('root');
  if (!root) throw new Error('The page has no element for the application');
  root.replaceChildren();
  return root;
}
