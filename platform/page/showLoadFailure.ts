import { pageRoot } from './pageRoot';
import { reloadPage } from './reloadPage';

/** For when the application itself did not arrive: there is nothing yet that could translate or draw. */
export function showLoadFailure(): void {
  const retry = document.createElement('button');
  retry.textContent = 'Velantor could not be loaded. Check your network, then press here to try again.';
  retry.className = 'load-failure';
  retry.addEventListener('click', reloadPage);
  pageRoot().append(retry);
  retry.focus();
}
