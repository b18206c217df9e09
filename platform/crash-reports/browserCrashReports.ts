import { onUnhandledError } from '@platform/errors/onUnhandledError';
import { makeReportSink } from '@platform/report-sink/makeReportSink';
import type { CrashReports, CrashReportUser } from './CrashReports';

const sink = makeReportSink('crash report', import.meta.env.VITE_CRASH_REPORTS_URL as string | undefined);

let options: Parameters<CrashReports['configure']>[0] | null = null;
let user: CrashReportUser | null = null;

export const browserCrashReports: CrashReports = {
  configure: (given) => void (options = given),
  setUser: (given) => void (user = given),
  send: (report) => void sink({ ...options, user, ...report }),
  onCrash: (listener) => void onUnhandledError(listener),
};
