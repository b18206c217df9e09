import { inject } from '@app/core/container/inject';
import { logWarning } from '@app/core/logging/failures';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { BackHandlerService, BOTTOM_SHEET } from '@app/navigation/BackHandlerService';
import { action, makeAutoObservable, reaction } from 'mobx';
import type { ComponentType } from 'react';
import type { PropsArgument } from '../layers/content';

/** The key of the method with which the host attaches itself. Other callers must not use it. */
export const __setHost: unique symbol = Symbol('setHost');

export type BottomSheetServiceState = 'closed' | 'opening' | 'open' | 'closing';
export type BottomSheetStateListener = (state: BottomSheetServiceState) => void;

export interface IOpenOptions {
  /** Dims the screen behind the sheet. */
  readonly withOverlay?: boolean;
  /** Called for a press beside the sheet, which closes the sheet unless this returns something. */
  readonly onPressOutside?: () => unknown;
}

export interface IComponentConfig {
  readonly component: ComponentType<any>;
  readonly props: object | undefined;
  readonly options: IOpenOptions | undefined;
}

/** What the open sheet's own controls trigger. */
export interface ComponentActions {
  readonly primaryAction?: () => void;
  readonly secondaryAction?: () => void;
  readonly onPressOutside?: () => void;
}

export interface BottomSheetHostRecord {
  setStateListener(listener: BottomSheetStateListener): void;
  setConfig(config: IComponentConfig | undefined): void;
}

/** The one sheet that can be open at the bottom of the screen. */
export class BottomSheetService {
  static readonly singleton = true;

  config: IComponentConfig | undefined = undefined;
  /** The host's state, which follows `isOpen` once the slide has ended. */
  state: BottomSheetServiceState = 'closed';
  componentActions: ComponentActions = {};

  constructor(
    private readonly messageBus: Pick<MessageBus, 'publish'> = inject(MessageBus),
    private readonly backHandlers = BackHandlerService.getInstance(),
  ) {
    makeAutoObservable(this, { componentActions: false, [__setHost]: false }, { autoBind: true, deep: false });
  }

  get isOpen(): boolean {
    return this.config !== undefined;
  }

  open<Props extends object>(
    component: ComponentType<Props>,
    ...[props, options]: PropsArgument<Props, [options?: IOpenOptions]>
  ): void {
    if (this.isOpen) {
      this.close();
      void this.messageBus.publish(trackedAction('BottomSheetServiceMultipleOpen'));
    }
    this.config = { component, props, options };
    this.backHandlers.subscribe(BOTTOM_SHEET, this.close);
  }

  close(): void {
    this.config = undefined;
    this.backHandlers.unsubscribe(BOTTOM_SHEET);
  }

  triggerPrimaryAction(): void {
    this.trigger(this.componentActions.primaryAction, 'no primary action set');
  }

  triggerSecondaryAction(): void {
    this.trigger(this.componentActions.secondaryAction, 'no secondary action set');
  }

  triggerOnPressOutside(): void {
    this.trigger(this.componentActions.onPressOutside, 'no outside press action set');
  }

  /** The returned function removes all three actions, whoever registered them. */
  registerComponentActions(actions: ComponentActions): () => void {
    this.componentActions = { ...this.componentActions, ...actions };
    return () => {
      this.componentActions = {};
    };
  }

  addStateListener(
    states: 'all' | BottomSheetServiceState | readonly BottomSheetServiceState[],
    listener: BottomSheetStateListener,
    { immediateNotification = false } = {},
  ): () => void {
    const passes = (state: BottomSheetServiceState) => states === 'all' || [states].flat().includes(state);
    return reaction(
      () => this.state,
      (state) => {
        if (passes(state)) listener(state);
      },
      { fireImmediately: immediateNotification },
    );
  }

  /** Attaches the host, and returns the function that detaches it. */
  [__setHost](host: BottomSheetHostRecord): () => void {
    host.setStateListener(action((state) => void (this.state = state)));
    return reaction(
      () => this.config,
      (config) => host.setConfig(config),
    );
  }

  private trigger(run: (() => void) | undefined, warning: string): void {
    if (run) run();
    else logWarning(warning);
  }
}
