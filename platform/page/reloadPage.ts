/**
 * Loads the page afresh, which drops everything held in memory.
 */
export function reloadPage(): void {
  location.reload();
}
