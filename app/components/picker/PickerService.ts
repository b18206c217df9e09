/*
 * Holds the state of the open picker for PickerContainer to draw. A request made while another
 * picker is open takes its place. The back handler is subscribed on opening and removed on
 * closing.
 */
import { BackHandlerService, PICKER } from '@app/navigation/BackHandlerService';
import { makeAutoObservable } from 'mobx';
import type { ComponentType } from 'react';
import type { Content } from '../layers/content';
import type { PickerProps } from './Picker';

export type PickerConfig = Omit<PickerProps, 'isOpen' | 'children'>;

export type PickerRequest<Props extends object> = Content<Props> & { readonly config?: PickerConfig };

/** The one list of choices that can be open. */
export class PickerService {
  static readonly singleton = true;

  /**
   * Component, props and config outlast `close`, so only `isOpen` tells whether they count.
   */
  component: ComponentType<any> | undefined = undefined;
  componentProps: object = {};
  isOpen = false;
  config: PickerConfig = {};

  /**
   * `autoBind` lets `close` be passed around as a bare function. `deep: false` keeps components,
   * props and React elements as they are, not turned into observables.
   */
  constructor(private readonly backHandlers = BackHandlerService.getInstance()) {
    makeAutoObservable(this, {}, { autoBind: true, deep: false });
  }

  open<Props extends object>({ component, props, config = {} }: PickerRequest<Props>): void {
    this.component = component;
    this.componentProps = props ?? {};
    this.config = config;
    this.isOpen = true;
    this.backHandlers.subscribe(PICKER, this.close);
  }

  close(): void {
    this.isOpen = false;
    this.backHandlers.unsubscribe(PICKER);
  }
}
