/** Where developer messages would be shown. Riders never see them, so there is nothing to draw. */
export function DevMessageHost(): null {
  return null;
}
