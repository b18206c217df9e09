/*
 * Keeps the observable state of the banners: a fixed set of slots, one per intent, created closed.
 * show, hide and hideAll all go through change, which cancels the slot's pending timer and
 * replaces the array with a copy. The getters derive from that array, so observers follow each
 * replacement. One instance, created on first use, is shared by all callers of
 * bannerServiceCoreInstance.
 */
import { actionBound, makeAutoObservable } from 'mobx';
import type { ComponentType } from 'react';
import { OneItemBanner } from './OneItemBanner';

/** The kinds of banner, in the order of their slots. */
export const bannerIntents = ['error', 'warning', 'success', 'info', 'calendar', 'sync'] as const;

export type BannerIntent = (typeof bannerIntents)[number];

const SHOWN_FOR = 3000;

export interface BannerSlot {
  readonly intent: BannerIntent;
  readonly isOpen: boolean;
  readonly component: ComponentType<any> | undefined;
  readonly props: object;
}

export interface BannerRequest<Props extends object> {
  readonly intent: BannerIntent;
  readonly component: ComponentType<Props>;
  readonly props?: Props;
  /** Hides the banner after three seconds. */
  readonly autoClose?: boolean;
}

/** One slot for each kind of banner. */
export class BannerStore {
  banners: readonly BannerSlot[] = bannerIntents.map((intent) => ({
    intent,
    isOpen: false,
    component: undefined,
    props: {},
  }));
  private readonly closings = new Map<BannerIntent, ReturnType<typeof setTimeout>>();

  constructor() {
    // These are declared as actions, so that a reaction may show a banner.
    makeAutoObservable(
      this,
      { show: actionBound, hide: actionBound, hideAll: actionBound },
      { autoBind: true, deep: false },
    );
  }

  get errorBanner(): BannerSlot {
    return this.slot('error');
  }

  get warningBanner(): BannerSlot {
    return this.slot('warning');
  }

  get successBanner(): BannerSlot {
    return this.slot('success');
  }

  get infoBanner(): BannerSlot {
    return this.slot('info');
  }

  get calendarBanner(): BannerSlot {
    return this.slot('calendar');
  }

  get syncBanner(): BannerSlot {
    return this.slot('sync');
  }

  get openCount(): number {
    return this.banners.filter(({ isOpen }) => isOpen).length;
  }

  get isVisible(): boolean {
    return this.openCount > 0;
  }

  get firstOpenBannerIntent(): BannerIntent | undefined {
    // With 'error' and 'sync' both open this gives 'error', since the search follows the order of
    // bannerIntents.
    return this.banners.find(({ isOpen }) => isOpen)?.intent;
  }

  show<Props extends object>({ intent, component, props, autoClose = false }: BannerRequest<Props>): void {
    this.change(intent, { isOpen: true, component, props: props ?? {} });
    // Must come after change, which clears the timer stored for this intent; set earlier, the new
    // timer would be cancelled at once.
    if (autoClose)
      this.closings.set(
        intent,
        setTimeout(() => this.hide({ intent }), SHOWN_FOR),
      );
  }

  hide({ intent }: { readonly intent: BannerIntent }): void {
    // Drops the component too, whereas hideAll leaves it in the closed slot; neither resets the
    // props.
    this.change(intent, { isOpen: false, component: undefined });
  }

  hideAll(): void {
    // change replaces this.banners on each pass, but the loop goes on over the array it started
    // with, which holds the same intents.
    for (const { intent } of this.banners) this.change(intent, { isOpen: false });
  }

  success({ message }: { readonly message: string }): void {
    this.show({ intent: 'success', component: OneItemBanner, props: { title: message }, autoClose: true });
  }

  error({ message }: { readonly message: string }): void {
    this.show({ intent: 'error', component: OneItemBanner, props: { title: message }, autoClose: true });
  }

  private slot(intent: BannerIntent): BannerSlot {
    // The index is valid because the slots are mapped from bannerIntents, and change keeps their
    // order and number.
    return this.banners[bannerIntents.indexOf(intent)]!;
  }

  /** Each change restarts the slot's timer, so that a banner is not hidden by the timer of the one that it replaced. */
  private change(intent: BannerIntent, change: Partial<BannerSlot>): void {
    clearTimeout(this.closings.get(intent));
    // A new array is needed: with deep set to false, MobX does not notice writes inside a slot.
    this.banners = this.banners.map((slot) => (slot.intent === intent ? { ...slot, ...change } : slot));
  }
}

let store: BannerStore | null = null;

export function bannerServiceCoreInstance(): BannerStore {
  return (store ??= new BannerStore());
}
