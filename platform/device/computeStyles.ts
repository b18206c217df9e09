/** A browser moves a view only from a place that it has worked out: call this between the first style and the second. */
export function computeStyles(): void {
  void document.body.offsetWidth;
}
