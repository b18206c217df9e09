/** Returns the element that the application renders into, with the loading placeholder removed. */
export function pageRoot(): HTMLElement {
  const root = document.getElementById('root');
  if (!root) throw new Error('The page has no element for the application');
  root.replaceChildren();
  return root;
}
