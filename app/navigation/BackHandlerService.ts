import { type BackPress, backPress, type BackPressSubscription } from '@platform/back-press/BackPress';

export const MAIN_MENU = 'main-menu';
export const MODAL = 'modal';
export const PICKER = 'picker';
export const BOTTOM_SHEET = 'bottom-sheet';
export const SIDE_PANEL = 'side-panel';
export const OVERLAY = 'overlay';
export const TOOLTIP = 'tooltip';
export const SURVEY = 'survey';
export const ADD_EVENT = 'add-event';
export const CALENDAR = 'calendar';
export const WORKOUTS = 'workouts';
export const TRAINING_PLANS = 'training-plans';
export const DEVICES = 'devices';
export const ACCOUNT = 'account';
export const WORKOUT_PLAYER = 'workout-player';
export const BLUEPRINT = 'blueprint';
export const CAREER = 'career';

/**
 * Sections get Back after every layer, even one that opened while the section was still loading, as a ride's details
 * do.
 */
const SECTIONS = [CALENDAR, WORKOUTS, BLUEPRINT];

const isPanelKey = (key: string) => key.includes('panel');

/**
 * Layers and screens register here what Back does for them. Only the newest registration handles a press. A layer with
 * several levels registers once for each level.
 */
export class BackHandlerService {
  private static instance: BackHandlerService | null = null;

  static getInstance(): BackHandlerService {
    return (BackHandlerService.instance ??= new BackHandlerService());
  }

  /** Oldest first, under each key; a key exists only while it has registrations. */
  readonly subscriptions: Record<string, BackPressSubscription[]> = {};

  constructor(private readonly button: Pick<BackPress, 'addListener'> = backPress) {}

  /** With `consume` false the press goes on to the next older handler. */
  subscribe(key: string, handler: () => unknown, consume = true): void {
    const listener = () => {
      handler();
      return consume;
    };
    const subscription = this.button.addListener(listener, SECTIONS.includes(key) ? 'section' : 'top');
    (this.subscriptions[key] ??= []).push(subscription);
  }

  unsubscribe(key: string): void {
    const registered = this.subscriptions[key];
    registered?.pop()?.remove();
    if (registered?.length === 0) delete this.subscriptions[key];
  }

  unsubscribeAll(key: string): void {
    for (const subscription of this.subscriptions[key] ?? []) subscription.remove();
    delete this.subscriptions[key];
  }

  unsubscribeAllMobilePanels(): void {
    for (const key of Object.keys(this.subscriptions).filter(isPanelKey)) this.unsubscribe(key);
  }

  /** Removes the latest registration of the newest panel. */
  unsubscribeFirstMobilePanel(): void {
    const newest = Object.keys(this.subscriptions).filter(isPanelKey).at(-1);
    if (newest) this.unsubscribe(newest);
  }
}
