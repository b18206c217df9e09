import { activeLanguage } from './activeLanguage';
import { type MessageFormats, renderMessage } from './renderMessage';

export interface MessageDescriptor {
  /** The English text, in ICU message syntax where it carries values. */
  readonly id: string;
  readonly values?: Readonly<Record<string, string | number>>;
  readonly formats?: MessageFormats;
}

/**
 * The message in the active language, with its values filled in. An observer component that calls this renders again
 * when the language changes.
 */
export function tStr(message: string | MessageDescriptor): string {
  const { id, values, formats } = typeof message === 'string' ? { id: message } : message;
  return renderMessage(activeLanguage(), id, values, formats).join('');
}

/** An English text that stands in a table, and is translated where it is shown. */
export type MessageId = string & { readonly isMessageId: true };

/** Marks the text for the tool that collects what the catalogues must hold. */
export const messageId = (text: string) => text as MessageId;

export const textOf = (id: MessageId): string => renderMessage(activeLanguage(), id).join('');
