/*
 * Holds the component shown as the overlay, its accessible name and its phase, as observable state
 * for a view to draw. Every opening runs through show, which registers the back handler and binds
 * the properties into a component that needs none. Closing gives up the handler at once but
 * empties the slot only after a delay. An opening replaces whatever is there, even during a
 * fade-out.
 */
import { tStr } from '@app/core/translation/tStr';
import { BackHandlerService, OVERLAY } from '@app/navigation/BackHandlerService';
import { makeAutoObservable } from 'mobx';
import { type ComponentType, createElement } from 'react';
import { layerLabel } from '../layers/layerIdentity';
import { ConfirmationRecurringScreen, type ConfirmationRecurringScreenProps } from './ConfirmationRecurringScreen';
import { ConfirmationScreen, type ConfirmationScreenProps } from './ConfirmationScreen';

/** Longer than the fade. */
const REMOVAL_DELAY = 300;

/** The one overlay that can be open. */
export class OverlaySlot {
  Component: ComponentType | undefined = undefined;
  /** The accessible name. */
  label = '';
  /** Undefined while there is no overlay; false while one fades out. */
  isOpen: boolean | undefined = undefined;
  private removal: ReturnType<typeof setTimeout> | undefined = undefined;

  /**
   * Binding lets close and empty be passed on as bare callbacks. Without deep: false, MobX would
   * wrap the stored component function in an action.
   */
  constructor(private readonly backHandlers = BackHandlerService.getInstance()) {
    makeAutoObservable(this, {}, { autoBind: true, deep: false });
  }

  openConfirmation(props: ConfirmationScreenProps): void {
    this.show(ConfirmationScreen, { ...props, onCancel: props.onCancel ?? this.close });
  }

  openRecurringConfirmation(props: ConfirmationRecurringScreenProps): void {
    this.show(ConfirmationRecurringScreen, { ...props, onCancel: props.onCancel ?? this.close });
  }

  /**
   * The properties of a custom component need not include onCancel, so going back is set to close
   * the slot.
   */
  openCustom<Props extends object>(component: ComponentType<Props>, props: NoInfer<Props>): void {
    this.show(component, props, this.close);
  }

  close(): void {
    // Returns for an empty slot and for one already fading, so the handler is not given up twice
    // and no second timer starts.
    if (!this.isOpen) return;
    this.isOpen = false;
    this.backHandlers.unsubscribe(OVERLAY);
    this.removal = setTimeout(this.empty, REMOVAL_DELAY);
  }

  private empty(): void {
    this.Component = undefined;
    this.isOpen = undefined;
  }

  private show<Props extends { readonly onCancel?: () => void }>(
    component: ComponentType<Props>,
    props: Props,
    goBack = props.onCancel ?? this.close,
  ): void {
    // Otherwise the timer of an overlay closed less than 300 ms ago would empty the slot under the
    // new one.
    clearTimeout(this.removal);
    // Only an open overlay still has its back handler; a fading one gave it up in close.
    if (this.isOpen) this.backHandlers.unsubscribe(OVERLAY);
    this.backHandlers.subscribe(OVERLAY, goBack);
    this.label = layerLabel(props, tStr('Confirm'));
    // Each opening makes a new function, which React treats as a new component type. The same
    // screen opened twice therefore starts with fresh state, not with the loading sign of the last
    // time.
    this.Component = () => createElement(component, props);
    this.isOpen = true;
  }
}
