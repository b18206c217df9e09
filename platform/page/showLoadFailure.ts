import { pageRoot, reloadPage } from './page';

/**
 * Shows a plain message when the application's code failed to load, so that neither React nor translations are
 * available.
 */
export function showLoadFailure(): void {
  const retry = document.createElement('button');
  retry.textContent = 'Velantor could not be loaded. Check your network, then press here to try again.';
  retry.className = 'load-failure';
  retry.addEventListener('click', reloadPage);
  pageRoot().append(retry);
  retry.focus();
}
