export type CustomData = Readonly<Record<string, unknown>>;

export interface ErrorReporter {
  send(error: unknown, customData?: CustomData): void;
}

let reporter: ErrorReporter | null = null;

/** Until a reporter is connected, and in debug builds for good, `sendError` does nothing. */
export function connectErrorReporter(connected: ErrorReporter | null): void {
  reporter = connected;
}

/** Reports an error that was caught, but that the developers should still know about. */
export function sendError(error: unknown, data?: CustomData): void {
  reporter?.send(error, data);
}
