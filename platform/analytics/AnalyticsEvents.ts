/** The client of an analytics service. */
export interface AnalyticsEvents {
  logScreenView(parameters: { readonly screen_name: string }): Promise<void>;
  logEvent(name: string, parameters: Readonly<Record<string, string>>): Promise<void>;
}
