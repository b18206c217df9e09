/*
 * Connects the device's notification library with the web service and the app's notices.
 * `configurePushNotifications` hands the library its callbacks; a token that arrives there is
 * posted with the device's id, and then the registration listeners are called. An incoming
 * notification becomes a notice if it carries a message. The library may be absent, and then the
 * methods do nothing or answer that nothing is permitted.
 */
import { HttpClient } from '@app/api/HttpClient';
import { INoticeServiceType } from '@app/api/INoticeService';
import { inject } from '@app/core/container/inject';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { PushNotificationsType } from '@app/core/system/platformTokens';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import type { PushNotification, PushNotifications, PushPermissions } from '@platform/push/PushNotifications';

const NOTHING_PERMITTED: PushPermissions = { alert: false, badge: false, sound: false };

/** Tells the web service where this device receives notifications. Without the library nothing is permitted. */
export class PushNotificationService {
  static readonly singleton = true;

  private readonly registrationListeners = new Set<() => void>();

  constructor(
    private readonly library = inject(PushNotificationsType),
    private readonly client = inject(HttpClient),
    private readonly systemInfo: Pick<SystemInfoProvider, 'appChannel'> = inject(SystemInfoProvider),
    private readonly notices = inject(INoticeServiceType),
    private readonly logger = inject(TaggedLogger, 'PushNotificationService'),
  ) {}

  /** Asks the rider for the permission, and registers the device once it is given. */
  configurePushNotifications(): void {
    const { library, logger } = this;
    library?.configure({
      // The callback returns nothing to wait for, so a failed registration is caught and logged
      // here. Another attempt needs another token event, for example after a new call of
      // `configurePushNotifications`.
      onRegister: ({ token }) =>
        void this.register(library, token).catch((failure: unknown) => logger.log('Not registered:', String(failure))),
      onNotification: (notification) => this.show(notification),
      onRegistrationError: (error) => logger.log('The device got no token:', error),
      onAction: () => logger.log('The action of a notification was chosen'),
      onRemoteFetch: () => logger.log('A notification asked for a fetch'),
      permissions: { alert: true, badge: true, sound: true },
      popInitialNotification: true,
      requestPermissions: true,
    });
  }

  checkPermissions(): Promise<PushPermissions> {
    // Turns the library's callback into a promise, which resolves at once when there is no
    // library.
    return new Promise((resolve) =>
      this.library ? this.library.checkPermissions(resolve) : resolve(NOTHING_PERMITTED),
    );
  }

  async requestPermissions(): Promise<PushPermissions> {
    return this.library?.requestPermissions() ?? NOTHING_PERMITTED;
  }

  cancelAll(): void {
    this.library?.cancelAllLocalNotifications();
  }

  abandonPermissions(): void {
    this.library?.abandonPermissions();
  }

  /** The listener is called after every registration that the web service has accepted. */
  addRegistrationListener(listener: () => void): () => void {
    // Adding the same function twice keeps it once, and either returned function then removes it.
    this.registrationListeners.add(listener);
    return () => void this.registrationListeners.delete(listener);
  }

  private async register(library: PushNotifications, pushChannel: string): Promise<void> {
    // The id becomes one segment of the path, so it is encoded: "a/b" would be sent as "a%2Fb".
    const deviceId = encodeURIComponent(await library.uniqueDeviceId());
    const { appChannel } = this.systemInfo;
    // Only "Development" is renamed, to "Dev"; another channel is sent under its own name.
    const hub = appChannel === 'Development' ? 'Dev' : appChannel;
    await this.client.post(`v1/notifications/devices/apple/${deviceId}`, { hub, isDisabled: false, pushChannel });
    // Reached only when the post has succeeded. A rejected post leaves the method above, and no
    // listener hears of it.
    for (const listener of this.registrationListeners) listener();
  }

  private show({ data }: PushNotification): void {
    // A notification without data, or with a missing or empty message, shows nothing. With the
    // action "sync" and a message, the notice reads "sync action received".
    if (data?.message)
      this.notices.show({ title: 'Velantor', message: `${data.action} action received`, primaryLabel: 'OK' });
  }
}
