import { tStr } from '@app/core/translation/tStr';
import { BackHandlerService, MODAL } from '@app/navigation/BackHandlerService';
import { makeAutoObservable } from 'mobx';
import type { ComponentType } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { Content } from '../layers/content';
import { BasicModal, type BasicModalProps } from './BasicModal';

export interface ModalOptions {
  /** Without it, a press beside the modal does nothing. */
  readonly onPressOutside?: () => void;
  /** What the back button does instead of closing the modal. */
  readonly onBack?: () => void;
  readonly fullscreen?: boolean;
  /** False shows the modal without its fade. */
  readonly animate?: boolean;
  readonly style?: StyleProp<ViewStyle>;
  /** Goes to the modal's outer layer. */
  readonly [property: string]: unknown;
}

export type ModalRequest<Props extends object> = Content<Props> & { readonly config?: ModalOptions };

type BasicRequest = Pick<BasicModalProps, 'title' | 'message' | 'primaryLabel' | 'onPrimary' | 'secondaryLabel'>;

/** The one modal that can be open. Every operation may be handed on as a callback. */
export class ModalService {
  static readonly singleton = true;

  component: ComponentType<any> | undefined = undefined;
  props: object = {};
  config: ModalOptions & { readonly isOpen?: boolean } = {};

  constructor(private readonly backHandlers = BackHandlerService.getInstance()) {
    makeAutoObservable(this, {}, { autoBind: true, deep: false });
  }

  get isOpen(): boolean {
    return this.config.isOpen === true;
  }

  /** Takes the place of a modal that is open already. */
  open<Props extends object>({ component, props, config }: ModalRequest<Props>): void {
    if (!this.isOpen) this.backHandlers.subscribe(MODAL, this.onBack);
    this.component = component;
    this.props = props ?? {};
    this.config = { ...config, isOpen: true };
  }

  basic({ secondaryLabel = tStr('Cancel'), ...request }: BasicRequest): void {
    this.open({
      component: BasicModal,
      props: { ...request, secondaryLabel, onSecondary: this.close },
      config: { onPressOutside: this.close },
    });
  }

  /**
   * Replaces all props of the open modal. Passing its component types the props, and skips the update if another modal
   * has opened since.
   */
  updateModalProps<Props extends object>({ component, props }: Content<Props>): void {
    if (component === this.component) this.props = props ?? {};
  }

  onBack(): void {
    if (this.config.onBack) this.config.onBack();
    else this.close();
  }

  close(): void {
    this.config = { ...this.config, isOpen: false };
    this.backHandlers.unsubscribe(MODAL);
  }
}
