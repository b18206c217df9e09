/**
 * The browser may freeze a hidden page with its workers. It then stands still, and keeps every file and lock. The last
 * thing that runs before is `onFreeze`, which cannot wait for anything; the first thing after is `onResume`.
 */
export function followFreezing(onFreeze: () => void, onResume: () => void): void {
  document.addEventListener('freeze', onFreeze);
  document.addEventListener('resume', onResume);
}
