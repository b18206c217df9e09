export interface PushPermissions {
  readonly alert: boolean;
  readonly badge: boolean;
  readonly sound: boolean;
}

export interface PushNotification {
  readonly data?: { readonly message?: string; readonly action?: string };
}

export interface PushConfiguration {
  readonly onRegister: (registration: { readonly token: string }) => void;
  readonly onNotification: (notification: PushNotification) => void;
  readonly onRegistrationError: (error: unknown) => void;
  readonly onAction: () => void;
  readonly onRemoteFetch: () => void;
  readonly permissions: PushPermissions;
  /** The notification that launched the application is delivered too. */
  readonly popInitialNotification: boolean;
  readonly requestPermissions: boolean;
}

/** The phone's notification library. The web service pushes to Apple's devices alone, so a browser has none. */
export interface PushNotifications {
  /** The id under which the web service knows this device. */
  uniqueDeviceId(): Promise<string>;
  configure(configuration: PushConfiguration): void;
  checkPermissions(answer: (permissions: PushPermissions) => void): void;
  requestPermissions(): Promise<PushPermissions>;
  cancelAllLocalNotifications(): void;
  abandonPermissions(): void;
}
