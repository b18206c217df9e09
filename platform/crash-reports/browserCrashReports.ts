/*
 * Passes reports that the filter accepts to a sink, joined with the options, user and shared data
 * last set. The setters replace module variables, so they affect later reports.
 */
import { onUnhandledError } from '@platform/errors/onUnhandledError';
import { makeReportSink } from '@platform/report-sink/makeReportSink';
import type { CrashReport, CrashReports, CrashReportUser } from './CrashReports';

const sink = makeReportSink('crash report', import.meta.env.VITE_CRASH_REPORTS_URL as string | undefined);

let options: Parameters<CrashReports['configure']>[0] | null = null;
let filter: (report: CrashReport) => boolean = () => true;
let user: CrashReportUser | null = null;
let sharedData: Readonly<Record<string, unknown>> = {};

export const browserCrashReports: CrashReports = {
  configure: (given) => void (options = given),
  setFilter: (given) => void (filter = given),
  setUser: (given) => void (user = given),
  setCustomData: (given) => void (sharedData = given),
  send(report) {
    if (!filter(report)) return;
    // Later spreads win, so a report's own custom data overrides shared data under the same key.
    // Spreading `options` while it is null adds nothing.
    void sink({ ...options, user, ...report, customData: { ...sharedData, ...report.customData } });
  },
  onCrash: (listener) => void onUnhandledError(listener),
};
