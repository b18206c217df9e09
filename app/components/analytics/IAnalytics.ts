import { Token } from '@app/core/container/Token';

/** Where controls report that they were pressed. */
export interface IAnalytics {
  logClickEvent(label: string): Promise<void>;
}

export const IAnalyticsType = Token.for<IAnalytics>('IAnalyticsType');
