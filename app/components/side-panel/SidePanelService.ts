import { BackHandlerService, SIDE_PANEL } from '@app/navigation/BackHandlerService';
import { isTablet } from '@platform/device/startFlags';
import { isStillPressedBefore } from '@platform/touch/secondPress';
import { isObservableObject, makeAutoObservable, observable } from 'mobx';
import type { ComponentType } from 'react';
import type { Content, PropsArgument } from '../layers/content';
import type { ISidePanelService, SidePanelVariant } from './ISidePanelService';

export const SIDE_PANEL_OPEN_DURATION = 300;
/** Callers wait this long after closing panels, so that the slide ends before the next screen mounts. */
export const SIDE_PANEL_CLOSE_DURATION = 200;
const CLEANUP_DELAY = SIDE_PANEL_CLOSE_DURATION + 100;
/** The width of a panel on a tablet. */
export const panelWidth = 320;

export interface SidePanelOptions {
  /** Called once, when the panel is gone. When a whole stack closes on a tablet, only the top panel's is called. */
  readonly onClose?: () => void;
  /** On a tablet, for the bottom panel of the primary stack: a press beside the panels does nothing. */
  readonly preventCloseOnPressOutside?: boolean;
  /** On a phone. May be cleared while the panel is open. */
  preventCloseSwipe?: boolean;
}

interface PanelRequest {
  readonly component: ComponentType<any>;
  readonly props?: object;
  /** The caller's name for the panel. Its header and footer use it to find their place in the stack. */
  readonly key?: string;
  readonly config?: SidePanelOptions;
}

export type SidePanelRequest<Props extends object> = Content<Props> & Pick<PanelRequest, 'key' | 'config'>;

export interface PanelEntry {
  readonly id: string;
  readonly type: SidePanelVariant;
  readonly component: ComponentType<any>;
  readonly props: object;
  readonly key?: string;
  readonly config: SidePanelOptions;
  readonly openedAt: number;
}

/** Asks the rider, and calls `leave` only if the answer allows it. */
export type LeaveQuestion = (leave: () => void) => void;

/** Entries above the active one were left and still fade out. */
interface TabletStack {
  readonly stack: readonly PanelEntry[];
  readonly active: number;
}

const closedStack: TabletStack = { stack: [], active: -1 };
const tabletKey = (variant: SidePanelVariant) => `${SIDE_PANEL}-${variant}`;

function makeEntry(
  variant: SidePanelVariant,
  index: number,
  { component, props, key, config }: PanelRequest,
): PanelEntry {
  const id = `${variant}-panel-${index}`;
  const openedAt = performance.now();
  return { id, type: variant, component, props: props ?? {}, key, config: follow(config), openedAt };
}

/** The options may change while the panel is open: in the caller's own record if that is observable, else in the entry's. */
function follow(config: SidePanelOptions = {}): SidePanelOptions {
  return isObservableObject(config) ? config : observable({ ...config }, { onClose: false }, { deep: false });
}

/** The panels at the right edge: three stacks side by side on a tablet, one that all variants share on a phone. */
export class SidePanelService implements ISidePanelService {
  static readonly singleton = true;

  tabletPanels: Readonly<Record<SidePanelVariant, TabletStack>> = {
    primary: closedStack,
    slideOut: closedStack,
    slideOver: closedStack,
  };
  /** Bottom first. Entries from `currPanelIndMobile` on still slide out. */
  mobilePanels: readonly PanelEntry[] = [];
  /** How many are open. */
  currPanelIndMobile = 0;
  private readonly questions = new Map<PanelEntry, LeaveQuestion>();

  constructor(
    private readonly backHandlers = BackHandlerService.getInstance(),
    private readonly hasTabletLayout = isTablet,
  ) {
    makeAutoObservable(this, {}, { autoBind: true, deep: false });
  }

  get mobileSidePanelIsOpen(): boolean {
    return this.currPanelIndMobile !== 0;
  }

  get isTabletPrimaryOpen(): boolean {
    return this.tabletPanels.primary.active >= 0;
  }

  get isTabletSlideOutOpen(): boolean {
    return this.tabletPanels.slideOut.active >= 0;
  }

  get isTabletSlideOverOpen(): boolean {
    return this.tabletPanels.slideOver.active >= 0;
  }

  /** On a tablet, the panel that lies in front. */
  get frontPanel(): PanelEntry | undefined {
    const { slideOver, slideOut, primary } = this.tabletPanels;
    return [slideOver, slideOut, primary].map(({ stack, active }) => stack[active]).find((entry) => entry);
  }

  /** Whether the panel is open or, for null, none is: then the rider is at the screen itself. */
  isAt(panel: PanelEntry | null): boolean {
    const open = this.openPanels();
    return panel ? open.includes(panel) : open.length === 0;
  }

  /** Has the rider asked before the panel is left. Returns the function that ends this. */
  askBeforeLeaving(panel: PanelEntry, question: LeaveQuestion): () => void {
    this.questions.set(panel, question);
    return () => void this.questions.delete(panel);
  }

  /**
   * What buttons, keys and gestures do to go one panel back. It asks first if something would be lost; the operations
   * that go back or close at once are for code that has saved or asked.
   */
  leave(variant: SidePanelVariant): void {
    this.askFirst(this.openPanels(variant).slice(-1), () => this.goBackVariant(variant));
  }

  /** The same for all panels, or for those of one column of a tablet. */
  leaveAll(variant?: SidePanelVariant): void {
    this.askFirst(this.openPanels(variant), () => (variant ? this.close(variant) : this.closeAll()));
  }

  /** Leaves all panels for another screen, which opens once they have slid away. */
  leaveFor(openScreen: () => void): void {
    this.askFirst(this.openPanels(), () => {
      this.closeAll();
      setTimeout(openScreen, SIDE_PANEL_CLOSE_DURATION);
    });
  }

  goBackVariant(variant: SidePanelVariant): void {
    if (!this.hasTabletLayout) return this.removeMobile(1);
    const { stack, active } = this.tabletPanels[variant];
    const left = stack[active];
    this.setTablet(variant, { stack, active: Math.max(-1, active - 1) });
    this.scheduleTabletCleanup(variant);
    this.backHandlers.unsubscribe(tabletKey(variant));
    left?.config.onClose?.();
  }

  open<Props extends object>(variant: SidePanelVariant, request: SidePanelRequest<Props>): void {
    this.show(variant, request);
  }

  close(variant: SidePanelVariant): void {
    if (!this.hasTabletLayout) return this.removeMobile(1);
    const { stack, active } = this.tabletPanels[variant];
    if (stack.length === 0) return;
    this.setTablet(variant, { stack, active: -1 });
    this.scheduleTabletCleanup(variant);
    this.backHandlers.unsubscribeAll(tabletKey(variant));
    stack[active]?.config.onClose?.();
  }

  openPrimary<Props extends object>(
    component: ComponentType<Props>,
    ...[props, config]: PropsArgument<Props, [config?: SidePanelOptions]>
  ): void {
    this.show('primary', { component, props, config });
  }

  closePrimary(): void {
    this.close('primary');
  }

  openSlideOut<Props extends object>(
    component: ComponentType<Props>,
    ...[props, key, config]: PropsArgument<Props, [key?: string, config?: SidePanelOptions]>
  ): void {
    this.show('slideOut', { component, props, key, config });
  }

  closeSlideOut(): void {
    this.close('slideOut');
  }

  openSlideOver<Props extends object>(
    component: ComponentType<Props>,
    ...[props, key, config]: PropsArgument<Props, [key?: string, config?: SidePanelOptions]>
  ): void {
    this.show('slideOver', { component, props, key, config });
  }

  closeSlideOver(): void {
    this.close('slideOver');
  }

  closeAll(): void {
    if (!this.hasTabletLayout) return this.removeMobile(this.currPanelIndMobile);
    this.closeSlideOver();
    this.closeSlideOut();
    this.closePrimary();
  }

  getSidePanelMeta(key?: string): { readonly panelType: SidePanelVariant } {
    const holds = (variant: SidePanelVariant) => this.tabletPanels[variant].stack.some((entry) => entry.key === key);
    const found = key ? (['slideOver', 'slideOut'] as const).find(holds) : undefined;
    return { panelType: found ?? 'primary' };
  }

  goBackForScreen(key: string): void {
    this.leave(this.getSidePanelMeta(key).panelType);
  }

  goBackMobile(): void {
    this.removeMobile(1);
  }

  tabletLength(variant: SidePanelVariant): number {
    return this.tabletPanels[variant].stack.length;
  }

  isTabletOpen(variant: SidePanelVariant): boolean {
    return this.tabletPanels[variant].active >= 0;
  }

  isTabletPanelOpen(key: string, variant: SidePanelVariant): boolean {
    const panels: TabletStack | undefined = this.tabletPanels[variant];
    return panels?.stack[panels.active]?.key === key && key !== undefined;
  }

  isMobilePanelOpen(key: string): boolean {
    return this.mobilePanels.some((entry) => entry.key === key);
  }

  /** Removes the panels that have slid out. Calling it twice does no harm. */
  cleanupMobileAfterAnimation(): void {
    const left = this.mobilePanels.slice(this.currPanelIndMobile);
    if (left.length === 0) return;
    this.mobilePanels = this.mobilePanels.slice(0, this.currPanelIndMobile);
    for (const { config } of left) config.onClose?.();
  }

  /** Bottom first. On a phone, all variants share one stack. */
  private openPanels(variant?: SidePanelVariant): readonly PanelEntry[] {
    if (!this.hasTabletLayout) return this.mobilePanels.slice(0, this.currPanelIndMobile);
    const columns = variant ? [this.tabletPanels[variant]] : Object.values(this.tabletPanels);
    return columns.flatMap(({ stack, active }) => stack.slice(0, active + 1));
  }

  private askFirst(panels: readonly PanelEntry[], leave: () => void): void {
    const [question] = panels.flatMap((panel) => this.questions.get(panel) ?? []);
    if (question) question(leave);
    else leave();
  }

  private show(variant: SidePanelVariant, request: PanelRequest): void {
    const top = this.openPanels(variant).at(-1);
    // What a panel shows may have to be fetched first, and a double tap has then asked for it twice.
    if (top?.component === request.component && isStillPressedBefore(top.openedAt)) return;
    if (this.hasTabletLayout) this.openTablet(variant, request);
    else this.openMobile(variant, request);
  }

  private openTablet(variant: SidePanelVariant, request: PanelRequest): void {
    const { key } = request;
    if (variant !== 'primary' && key && this.isTabletPanelOpen(key, variant)) return;
    const { stack, active } = this.tabletPanels[variant];
    const kept = stack.slice(0, active + 1);
    this.setTablet(variant, { stack: [...kept, makeEntry(variant, kept.length, request)], active: kept.length });
    this.backHandlers.subscribe(tabletKey(variant), () => this.leave(variant));
  }

  private openMobile(variant: SidePanelVariant, request: PanelRequest): void {
    this.cleanupMobileAfterAnimation();
    const entry = makeEntry(variant, this.mobilePanels.length, request);
    this.mobilePanels = [...this.mobilePanels, entry];
    this.currPanelIndMobile += 1;
    this.backHandlers.subscribe(entry.id, () => this.leave(variant));
  }

  private removeMobile(count: number): void {
    const remaining = Math.max(0, this.currPanelIndMobile - count);
    for (const { id } of this.mobilePanels.slice(remaining, this.currPanelIndMobile)) this.backHandlers.unsubscribe(id);
    this.currPanelIndMobile = remaining;
    setTimeout(this.cleanupMobileAfterAnimation, CLEANUP_DELAY);
  }

  private setTablet(variant: SidePanelVariant, panels: TabletStack): void {
    this.tabletPanels = { ...this.tabletPanels, [variant]: panels };
  }

  private scheduleTabletCleanup(variant: SidePanelVariant): void {
    setTimeout(() => {
      const { stack, active } = this.tabletPanels[variant];
      this.setTablet(variant, { stack: stack.slice(0, active + 1), active });
    }, CLEANUP_DELAY);
  }
}
