/*
 * Gives callers one object per banner topic and turns their calls into requests to the shared
 * store. Each object is bound to one slot, and several share a slot: offline, serverUnavailable,
 * connectionError and error all use 'error'. Connection banners stay until they are hidden or
 * replaced, while messages and calendar banners ask to be closed by the timer.
 */
import type { StoredDay } from '@app/core/dates/StoredDay';
import type { ComponentType } from 'react';
import type { GlyphName } from '../icons/unicodes';
import { type BannerIntent, bannerServiceCoreInstance, type BannerStore } from './BannerStore';
import { AddedToCalendar, CalendarMessage } from './calendarBanners';
import { ConnectionError, Offline, ServerUnavailable } from './connectionBanners';
import { OneItemBanner } from './OneItemBanner';

export type { BannerIntent } from './BannerStore';
export { getBackgroundColorOr } from './getBackgroundColorOr';

/** `isOpen` and `hide` refer to the slot, which may hold another banner by now. */
class SlotBanner {
  constructor(
    protected readonly core: BannerStore,
    protected readonly intent: BannerIntent,
  ) {}

  get isOpen(): boolean {
    // True for whatever banner is open in the slot: after error.show(), offline.isOpen is true as
    // well.
    return this.core.banners.some(({ intent, isOpen }) => intent === this.intent && isOpen);
  }

  hide(): void {
    // Closes what the slot holds now: offline.hide() also takes down a message shown by error.
    this.core.hide({ intent: this.intent });
  }
}

/** Stays until it is hidden. */
export class OfflineBanner extends SlotBanner {
  constructor(
    core: BannerStore,
    private readonly component: ComponentType,
  ) {
    super(core, 'error');
  }

  show(): void {
    // Without autoClose no timer is set, and the store clears one left by an earlier message in
    // the slot.
    this.core.show({ intent: this.intent, component: this.component });
  }
}

export class MessageBanner extends SlotBanner {
  show(title: string, subtitle?: string, icon?: GlyphName): void {
    this.core.show({
      intent: this.intent,
      component: OneItemBanner,
      props: { title, subtitle, icon },
      autoClose: true,
    });
  }
}

export class CalendarBanner extends SlotBanner {
  show(title: string, isError = false, testID?: string): void {
    this.core.show({
      intent: this.intent,
      component: CalendarMessage,
      props: { title, isError, testID },
      autoClose: true,
    });
  }

  showAddedToCalendarBanner(title: string, firstRelevantDate: StoredDay, testID?: string): void {
    const props = { title, firstRelevantDate, testID };
    // The date travels in the props; the component hands it to the calendar when the banner is
    // pressed.
    this.core.show({ intent: this.intent, component: AddedToCalendar, props, autoClose: true });
  }
}

/** Tells the rider about the connection, and how an action ended. */
export class BannerService {
  static readonly singleton = true;

  /**
   * Has to stay the first of these fields, because the ones below read this.core while they are
   * initialised.
   */
  readonly core = bannerServiceCoreInstance();
  readonly offline = new OfflineBanner(this.core, Offline);
  readonly serverUnavailable = new OfflineBanner(this.core, ServerUnavailable);
  readonly connectionError = new OfflineBanner(this.core, ConnectionError);
  readonly calendar = new CalendarBanner(this.core, 'calendar');
  readonly update = new MessageBanner(this.core, 'success');
  readonly error = new MessageBanner(this.core, 'error');

  get firstOpenBannerIntent(): BannerIntent | undefined {
    return this.core.firstOpenBannerIntent;
  }

  hideAll(): void {
    this.core.hideAll();
  }
}
