export interface DeviceLocale {
  /** As "es-ES". */
  readonly languageTag: string;
  /** As "es". */
  readonly languageCode: string;
}

/** What the device says of itself. */
export interface DeviceInfo {
  readonly osName: 'android' | 'ios';
  readonly manufacturer: string;
  readonly model: string;
  /** The name that the user gave the device. */
  readonly name: string;
  readonly systemVersion: string;
  readonly apiLevel: number;
  readonly deviceType: 'Handset' | 'Tablet' | 'unknown';

  /** In the order in which the user prefers them. */
  locales(): readonly DeviceLocale[];
  onLocalesChanged(listener: () => void): () => void;
  /** The IANA name of the current time zone. */
  timeZone(): string;
  /** In layout units. */
  screenSize(): { readonly width: number; readonly height: number };
}
