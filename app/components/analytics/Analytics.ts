/*
 * Remembers the current screen and sends screen views and clicks to the analytics events of the
 * platform. A click takes its screen from the last `logScreenView`, so the screen must be reported
 * before its clicks. Both go through `report`, which drops them outside production and turns a
 * failure into a log entry.
 */
import { inject } from '@app/core/container/inject';
import { logFailure } from '@app/core/logging/failures';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { type AnalyticsEvents, browserAnalyticsEvents } from '@platform/analytics/browserAnalyticsEvents';
import { makeAutoObservable } from 'mobx';

/** Reports, in production builds only, which screens the rider opens and which controls are tapped there. */
export class Analytics {
  static readonly singleton = true;

  /** The screen that was last reported, in every build. */
  currentScreenName = '';

  constructor(
    private readonly systemInfo = inject(SystemInfoProvider),
    private readonly events: AnalyticsEvents = browserAnalyticsEvents,
  ) {
    makeAutoObservable(this, {}, { deep: false });
  }

  logScreenView(screenName: string): Promise<void> {
    // Set at once, before anything is sent, so a click that follows directly already carries the
    // new screen, even while the view is still on its way.
    this.currentScreenName = screenName;
    return this.report(() => this.events.logScreenView({ screen_name: screenName }));
  }

  logClickEvent(label: string): Promise<void> {
    // Built at the time of the click, so a later change of screen cannot alter it. The label
    // `training-plans` is sent with an underscore; other labels go out as given.
    const parameters = {
      screen_name: this.currentScreenName,
      event_label: label === 'training-plans' ? 'training_plans' : label,
    };
    return this.report(() => this.events.logEvent('click', parameters));
  }

  /**
   * Takes a function rather than a promise, so that outside production nothing is even started. It
   * does not pass on a failure of `send`, which lets callers drop the returned promise.
   */
  private async report(send: () => Promise<void>): Promise<void> {
    if (!this.systemInfo.isProduction) return;
    try {
      await send();
    } catch (failure) {
      logFailure('An analytics event was lost', failure);
    }
  }
}
