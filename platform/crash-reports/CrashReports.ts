export interface CrashReport {
  readonly name: string;
  readonly message: string;
  readonly stack: string | null;
  readonly customData: Readonly<Record<string, unknown>>;
}

export interface CrashReportUser {
  readonly identifier: string;
  readonly uuid: string;
  readonly isAnonymous: boolean;
}

/** The client of a crash-reporting service. */
export interface CrashReports {
  configure(options: { readonly apiKey: string; readonly version: string; readonly tags: readonly string[] }): void;
  /** A report for which the filter answers false is not sent. */
  setFilter(filter: (report: CrashReport) => boolean): void;
  setUser(user: CrashReportUser): void;
  /** Goes with every later report. */
  setCustomData(customData: Readonly<Record<string, unknown>>): void;
  send(report: CrashReport): void;
  /** Tells of errors that no code handles. */
  onCrash(listener: (error: unknown) => void): void;
}
