import { Token } from '@app/core/container/Token';

export interface ISupportMail {
  /** Begins a mail to the support, saying that the web service cannot be reached. */
  readonly mailToSupport: string;
}

export const ISupportMailType = Token.for<ISupportMail>('ISupportMail');
