import { Token } from '@app/core/container/Token';

export interface Notice {
  readonly title: string;
  readonly message: string;
  readonly primaryLabel: string;
  /** Lets the member answer an open question first. */
  readonly isPatient?: boolean;
  /** With it, the notice also offers to try again. */
  readonly onRetry?: () => void;
}

/** Shows the member a message with a button that closes it. */
export interface INoticeService {
  /** Returns a function that takes back a notice that is no longer true, whether it is open or still waits. */
  show(notice: Notice): () => void;
}

export const INoticeServiceType = Token.for<INoticeService>('INoticeService');
