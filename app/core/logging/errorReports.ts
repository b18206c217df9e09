export type CustomData = Readonly<Record<string, unknown>>;

export interface ErrorReporter {
  send(error: unknown, customData?: CustomData): void;
}

let reporter: ErrorReporter | null = null;

/** Until a reporter is connected, and in debug builds for good, `sendError` does nothing. */
export function connectErrorReporter(connected: ErrorReporter | null): void {
  reporter = connected;
}

/** For errors that a service catches, but that the makers of the application should hear of. */
export function sendError(error: unknown, data?: CustomData): void {
  reporter?.send(error, data);
}
