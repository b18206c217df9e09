import { Token } from '@app/core/container/Token';

export interface Notice {
  readonly title: string;
  readonly message: string;
  readonly primaryLabel: string;
}

/** Shows the member a message with one button that closes it. */
export interface INoticeService {
  show(notice: Notice): void;
}

export const INoticeServiceType = Token.for<INoticeService>('INoticeService');
