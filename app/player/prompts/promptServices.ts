// The controller knows which questions it asks, not how they look. The shell binds these tokens to the screen.

import { Token } from '@app/core/container/Token';

interface Dismissals {
  readonly onPressOutside?: () => void;
  /** Without it, Back closes the modal. */
  readonly onBack?: () => void;
}

/** A question with one or two buttons. Its texts are translated already. */
export interface QuestionRequest extends Dismissals {
  readonly component?: undefined;
  readonly title: string;
  readonly text: string;
  readonly primaryActionText: string;
  readonly primaryAction?: () => void;
  readonly secondaryActionText?: string;
  readonly secondaryAction?: () => void;
  /** A third, small button. */
  readonly cancelButtonText?: string;
  readonly onClose?: () => void;
}

export interface NewFtpProps {
  readonly currentFtp: number;
  readonly suggestedFtp: number;
  readonly acceptNewFtp: () => void;
  readonly rejectNewFtp: () => void;
}

/** The full-screen reveal of a test's result. */
export interface NewFtpRequest extends Dismissals {
  readonly component: 'NewFTP';
  readonly props: NewFtpProps;
}

export type RideModalRequest = QuestionRequest | NewFtpRequest;

/** Shows one modal at a time. The actions of a request close it. */
export interface IRideModalService {
  openModal(request: RideModalRequest): void;
  closeModal(): void;
}

export const IRideModalServiceType = Token.for<IRideModalService>('RideModalService');

export interface NoPowerActions {
  /** The rider goes to the devices. */
  readonly primaryAction: () => void;
  /** The rider dismisses the warning. */
  readonly secondaryAction: () => void;
}

/** Shows the warning that no device gives power. Either action closes it. */
export interface IRideBottomSheetService {
  open(actions: NoPowerActions): void;
  close(): void;
}

export const IRideBottomSheetServiceType = Token.for<IRideBottomSheetService>('RideBottomSheetService');
