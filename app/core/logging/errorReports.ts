export type CustomData = Readonly<Record<string, unknown>>;

export interface ErrorReporter {
  send(error: unknown, customData?: CustomData): void;
  /** Goes with every later report. */
  withCustomData(customData: CustomData): void;
}

let reporter: ErrorReporter | null = null;
let customData: CustomData = {};

/** The functions below do nothing until a reporter is connected. In debug builds none ever is. */
export function connectErrorReporter(connected: ErrorReporter | null): void {
  reporter = connected;
  customData = {};
}

/** Reports an error that was caught, but that the developers should still know about. */
export function sendError(error: unknown, data?: CustomData): void {
  reporter?.send(error, data);
}

export function attachCustomData(key: string, value: unknown): void {
  if (!reporter) return;
  customData = { ...customData, [key]: value };
  reporter.withCustomData(customData);
}

export function detachCustomData(key: string): void {
  if (!reporter) return;
  const { [key]: _, ...rest } = customData;
  customData = rest;
  reporter.withCustomData(customData);
}
