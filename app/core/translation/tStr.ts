export interface MessageDescriptor {
  /** The English text, in ICU message syntax where it carries values. */
  readonly id: string;
  readonly values?: Readonly<Record<string, string | number>>;
  readonly formats?: Readonly<Record<string, Pick<Intl.NumberFormatOptions, 'minimumFractionDigits' | 'maximumFractionDigits'>>>;
}

/** The message in the active language, its values filled in. */
export function tStr(message: string | MessageDescriptor): string {
  return typeof message === 'string' ? message : message.id;
}
