import { makeReportSink } from '@platform/report-sink/makeReportSink';
import type { AnalyticsEvents } from './AnalyticsEvents';

const sink = makeReportSink('analytics event', import.meta.env.VITE_ANALYTICS_URL as string | undefined);

export const browserAnalyticsEvents: AnalyticsEvents = {
  logScreenView: (parameters) => sink({ event: 'screen_view', ...parameters }),
  logEvent: (event, parameters) => sink({ event, ...parameters }),
};
