/** Whether a screen reader is in use. A browser does not tell: it is a setting of the device, off at first. */
export interface ScreenReader {
  isEnabled(): Promise<boolean>;
  /** Gives the function that stops listening. */
  onChange(listener: (isEnabled: boolean) => void): () => void;
  setEnabled(isEnabled: boolean): void;
}
