/*
 * Turns screen views and named events into flat objects with an `event` key, and hands both kinds
 * to one sink.
 */
import { makeReportSink } from '@platform/report-sink/makeReportSink';

/** The client of an analytics service. */
export interface AnalyticsEvents {
  logScreenView(parameters: { readonly screen_name: string }): Promise<void>;
  logEvent(name: string, parameters: Readonly<Record<string, string>>): Promise<void>;
}

const sink = makeReportSink('analytics event', import.meta.env.VITE_ANALYTICS_URL as string | undefined);

export const browserAnalyticsEvents: AnalyticsEvents = {
  logScreenView: (parameters) => sink({ event: 'screen_view', ...parameters }),
  // The parameters are spread last, so one called `event` would replace the name.
  logEvent: (event, parameters) => sink({ event, ...parameters }),
};
